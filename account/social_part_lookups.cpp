/*
 * Answers questions about other players from a small store of recent answers, and asks the server
 * for the rest in batches. A question the store cannot answer waits in `loading`; the first one
 * starts a short timer, after which askForWaiting sends all waiting ids as one request. The reply
 * goes to answer, which fills the store and calls whoever waited. LookUserInfo goes past the store
 * but refreshes it, and LookFriend turns to the friends' list before either.
 */
#include <string>

#include "account/social_part.h"
#include "account/timer_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/guard.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

using nyFramework::ny_update;

namespace {

/// Seconds for which a player counts as known, and in which questions about players are gathered.
constexpr int FreshSeconds = 300;
constexpr float GatheringSeconds = .1f;
constexpr float RetrySeconds = 2;
// Only answer() cuts the store back to this. LookUserInfo adds without cutting, so the store may
// be larger for a while.
constexpr std::size_t MostKnown = 50;
constexpr const char* GatheringKey = "SocialPart.LookUserInfo";

}  // namespace

void SocialPart::LookAccountUserInfo(std::int64_t uid, Looked finish) {
    if (const user_info_pool_item* known = loaded_finish.find(uid);
        known && !TimerPart::CheckTime(known->time, FreshSeconds)) {
        // Kept: the caller's answer may lead to others that take the entry away.
        const PlayerInfo data = known->data;
        if (finish) finish(data);
        return;
    }
    // Looked at before the question is added: only the first one starts the timer. Questions at 0
    // and at 0.08 seconds both leave at about 0.1, so a stream of them cannot put the request off.
    if (loading.size() == 0) {
        ny_update::ClearLater(GatheringKey);
        ny_update::doLater(
            GatheringKey, [this] { askForWaiting(); }, GatheringSeconds);
    }
    // An empty `finish` is queued too: the player is then loaded for the store alone.
    loading[uid].push_back(std::move(finish));
}

void SocialPart::askForWaiting() {
    // Taken whole: whoever asks from now on waits for the next answer.
    const auto waiting = std::make_shared<Waiting>(std::exchange(loading, {}));
    std::vector<std::int64_t> uids;
    for (const auto& [uid, callers] : *waiting) uids.push_back(uid);
    // The callback shares ownership of the questions, since `loading` no longer holds them when
    // the reply comes.
    LookAccountUserInfos(std::move(uids), [this, waiting](const auto& reply) { answer(*waiting, reply); });
}

void SocialPart::answer(const Waiting& waiting, const std::shared_ptr<Userinfo::GetBatchAccountInfoResponse>& reply) {
    auto& players = *reply->mutable_user_info_map();
    for (const auto& [uid, callers] : waiting) {
        const auto found = players.find(uid);
        // Nothing is stored for an id the reply leaves out, so the next question about it goes to
        // the server again.
        if (found == players.end()) continue;
        // Points into the reply's map and owns the whole reply: one stored player keeps his batch
        // in memory.
        const PlayerInfo player(reply, &found->second);
        // Stored before the callers hear of it, so one who asks about the same player again is
        // served from here.
        loaded_finish[uid] = {TimerPart::SERVICE_TIME_SECOND(), player};
        for (const Looked& caller : callers)
            if (caller) guarded("player look-up", std::to_string(uid), [&] { caller(player); });
    }
    while (loaded_finish.size() > MostKnown) loaded_finish.take(loaded_finish.begin()->first);
}

void SocialPart::LookAccountUserInfos(
    std::vector<std::int64_t> uids,
    std::function<void(const std::shared_ptr<Userinfo::GetBatchAccountInfoResponse>&)> finish) {
    Userinfo::GetBatchAccountInfoRequest request;
    request.mutable_uids()->Add(uids.begin(), uids.end());
    // Without the relation buddyInfo would have nothing to put into the entry's follow action.
    request.set_get_relation(true);
    askUntil(GClientUserinfo::GetBatchAccountInfo, std::move(request), {*this, RetrySeconds}, IsAnswer,
             [=, this](const auto& reply) {
                 if (finish) finish(reply);
             });
}

void SocialPart::LookUserInfo(std::int64_t uid, Looked action) {
    Userinfo::GetAccountInfoRequest request;
    request.set_uid(uid);
    request.set_get_relation(true);
    askUntil(GClientUserinfo::GetAccountInfo, std::move(request), {*this, RetrySeconds}, IsAnswer,
             [=, this](const PlayerInfo& reply) {
                 guarded("player look-up", std::to_string(uid), [&] { action(reply); });
                 // A refusal has reached the caller by now, but must replace neither the stored
                 // player nor a friend's record.
                 if (!succeeded(reply, NoHead::IsFailure)) return;
                 loaded_finish[uid] = {TimerPart::SERVICE_TIME_SECOND(), reply};
                 UpdataFriendInfo(reply);
             });
}

void SocialPart::LookFriend(std::int64_t uid, std::function<void(const std::shared_ptr<Buddy::GameBuddyInfo>&)> func) {
    // A friend's entry is handed out whatever its age; refreshing is left to UpdataFriendsInfo.
    if (const Friend entry = findFriend(uid)) return func(entry->info);
    LookAccountUserInfo(uid, [func](const PlayerInfo& player) { func(buddyInfo(*player)); });
}

// Copies the player, so changes to the new entry do not reach the one in the store.
std::shared_ptr<Buddy::GameBuddyInfo> SocialPart::buddyInfo(const Userinfo::GetAccountInfoResponse& player) {
    const auto info = std::make_shared<Buddy::GameBuddyInfo>();
    *info->mutable_user_info() = player.user_info();
    info->set_follow_action(player.relation());
    return info;
}
