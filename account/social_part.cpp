/*
 * Keeps the list of players whom the own player follows and tells the rest of the client of
 * changes through PartMgr events. The list is read page by page, and entries that have grown old
 * are asked for again in one call. Following and unfollowing go to the server first and change the
 * list when it agrees. If nobody answers, readFriendship asks how things stand and puts the list
 * right. Entries are found by uid, and a known uid is not added again.
 */
#include "account/social_part.h"

#include <algorithm>
#include <string>

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "account/follow_relation.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/hub/part_mgr.h"
#include "core/startup/app_link.h"
#include "net/clients/buddy.h"
#include "net/rpc/ask_until.h"

namespace {

// Also the sign of the last page: one with fewer entries ends the reading.
constexpr int PageSize = 50;
/// The server refuses to tell of many more in one call.
constexpr std::ptrdiff_t MostAtOnce = 100;

std::int64_t uidOf(const Buddy::GameBuddyInfo& info) {
    return info.user_info().basic_info().uid();
}

// Null when the player is not in the list. The search goes through the list from the front.
SocialPart::Friend entryOf(const std::vector<SocialPart::Friend>& friends, std::int64_t uid) {
    const auto found = std::ranges::find(friends, uid, &SocialPart::FriendInfo::uid);
    return found == friends.end() ? nullptr : *found;
}

}  // namespace

SocialPart& SocialPart::ins() {
    static SocialPart part;
    return part;
}

SocialPart::Friend SocialPart::findFriend(std::int64_t uid) const {
    return entryOf(Friends, uid);
}

// --- the list --------------------------------------------------------------------------------------------------------

void SocialPart::GetFriendsInfo(std::function<void()> finish) {
    readFriends({}, 1, std::move(finish));
}

// Carries the pages read so far from call to call. Friends keeps the old list until the last page
// is in, so nobody sees half of a new one.
void SocialPart::readFriends(std::vector<Friend> before, int page, std::function<void()> finish) {
    // A function and not a finished request, so the uid is read when the request is made.
    const auto request = [page] {
        Buddy::GetGameBuddyInfolistReq own;
        own.set_page(page);
        own.set_page_size(PageSize);
        own.set_uid(UserPart::Uid);
        return own;
    };
    // Uses the reply without a check for null, because askUntil is given succeeded as its
    // condition.
    const auto answered = [=, this](const std::shared_ptr<Buddy::GetGameBuddyInfolistRsp>& reply) {
        std::vector<Friend> all = before;
        const std::int64_t now = TimerPart::SERVICE_TIME();
        // The entries point into the reply and share its ownership, so a page stays in memory as
        // long as one of its friends is held.
        for (Buddy::GameBuddyInfo& info : *reply->mutable_game_buddy_list())
            // The pages shift when somebody is unfollowed meanwhile.
            if (!entryOf(all, uidOf(info)))
                all.push_back(std::make_shared<FriendInfo>(FriendInfo{{reply, &info}, now}));
        // 120 friends come as 50, 50 and 20, and the third page ends it; with exactly 100 an empty
        // third page does. A full page that brings nobody new ends it too, or the reading might go
        // on without end.
        const bool more = reply->game_buddy_list_size() >= PageSize && all.size() > before.size();
        if (more) return readFriends(std::move(all), page + 1, finish);
        Friends = std::move(all);
        nyFramework::nyNative::LogToNative("============================好友信息配置完成！");
        if (finish) finish();
    };
    askUntil(GClientBuddy::GetGameBuddyInfolist, request, {"LoadFriendsData", 1}, succeeded(NoHead::IsFailure),
             answered);
}

void SocialPart::UpdataFriendsInfo() {
    // The latest time that still counts as old: an entry stamped then or earlier is asked for
    // again.
    const std::int64_t newest = TimerPart::SERVICE_TIME() - TimerPart::secondsToTime(UpdataTime);
    std::vector<std::int64_t> old;
    for (const Friend& entry : Friends)
        if (entry->time <= newest) old.push_back(entry->uid());
    if (old.empty()) return;
    // Of very many the latest: the lists begin with them. The next call asks for others.
    Buddy::GetGameBuddiesInfoForUserReq request;
    // Of 130 old entries the last 100 go out, of 40 all. The answer stamps those it contains with
    // the current time, which leaves the other 30 for a call soon after.
    request.mutable_buddy_uid_arr()->Add(old.end() - std::min(std::ssize(old), MostAtOnce), old.end());
    AppLink::instance().loading(true);
    const auto answered = [this](const std::shared_ptr<Buddy::GetGameBuddiesInfoForUserRsp>& reply) {
        AppLink::instance().loading(false);
        // The entries keep their old times after a failure, so the next call asks for them again.
        if (!succeeded(reply, NoHead::IsFailure)) return toastFailure(reply);
        // Each pointer shares ownership of the whole reply, which keeps the map's entry alive
        // after this callback.
        for (auto& [uid, info] : *reply->mutable_game_buddy_map())
            UpdataFriendInfo(std::shared_ptr<Buddy::GameBuddyInfo>(reply, &info));
    };
    GClientBuddy::GetGameBuddiesInfoForUser(std::move(request), answered);
}

void SocialPart::AddFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info) {
    // A known player is left as he is, without an event. UpdataFriendInfo is the way to change
    // him.
    if (findFriend(uidOf(*info))) return;
    const Friend entry = std::make_shared<FriendInfo>(FriendInfo{info, TimerPart::SERVICE_TIME()});
    Friends.push_back(entry);
    PartMgr::Event(PartEvent::ADD_FRIENDS, entry);
}

void SocialPart::RemoveFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info) {
    // Holding the entry here keeps it alive after it has left the list, so the listeners still get
    // it.
    const Friend entry = findFriend(uidOf(*info));
    if (!entry) return;
    std::erase(Friends, entry);
    entry->info->set_follow_action(Common::FollowActionUnKnown);
    PartMgr::Event(PartEvent::UNFOLLOW_FRIENDS, entry);
}

void SocialPart::UpdataFriendInfo(const std::shared_ptr<Buddy::GameBuddyInfo>& info) {
    const Friend entry = info ? findFriend(uidOf(*info)) : nullptr;
    if (!entry) return;
    // The entry itself stays the same object, so whoever holds it sees the new data.
    entry->info = info;
    entry->time = TimerPart::SERVICE_TIME();
    PartMgr::Event(PartEvent::UPDATA_FRIENDS, entry);
}

// The same for an answer of another type, whose parts are copied into the entry's existing info. A
// player outside the list is announced by an event of his own and not added.
void SocialPart::UpdataFriendInfo(const PlayerInfo& info) {
    const Friend entry = findFriend(info->user_info().basic_info().uid());
    if (!entry) return PartMgr::Event(PartEvent::UPDATA_PLAYERINFO, info);
    *entry->info->mutable_user_info() = info->user_info();
    entry->info->set_follow_action(info->relation());
    entry->time = TimerPart::SERVICE_TIME();
    PartMgr::Event(PartEvent::UPDATA_FRIENDS, entry);
}

// --- following -------------------------------------------------------------------------------------------------------

namespace {

// Serves both directions: the action decides whether the own player starts or stops following uid.
void changeFriendship(std::int64_t uid, Buddy::GameBuddyOptAction action,
                      std::function<void(const std::shared_ptr<Buddy::GameBuddyOptRsp>&)> answered) {
    Buddy::GameBuddyOptReq request;
    request.set_from_uid(UserPart::Uid);
    request.set_to_uid(uid);
    request.set_action(action);
    GClientBuddy::GameBuddyOpt(std::move(request), std::move(answered));
}

}  // namespace

void SocialPart::FollowFriend(std::int64_t uid, std::function<void(Common::FollowRelation)> func, bool gameend) {
    changeFriendship(uid, Buddy::KAdd, [=, this](const std::shared_ptr<Buddy::GameBuddyOptRsp>& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) {
            toastFailure(reply);
            if (func) func(Common::FollowActionUnKnown);
            // After a refusal the relation is as before. Without any answer the server may still
            // have done it, so it is asked.
            if (!reply) readFriendship(uid);
            return;
        }
        const std::shared_ptr<Buddy::GameBuddyInfo> info(reply, reply->mutable_game_buddy_info());
        nyFramework::nyNative::LogToNative("添加好友成功uid：" + std::to_string(uid) +
                                           ",结果uid:" + std::to_string(uidOf(*info)));
        gameend ? SDK::AppsFlyer::LikeInGameEnd() : SDK::AppsFlyer::LikeInSocial();
        const Common::FollowRelation relation = info->follow_action();
        // The loaded player data holds a relation of its own, which has to change along with the
        // list.
        if (const auto* known = loaded_finish.find(uid)) known->data->set_relation(relation);
        // A successful answer may still name a relation without following. Then the list stays as
        // it is and func learns the relation.
        if (follows(relation)) {
            AddFriend(info);
            AccountLink::instance().toast(152_text);
        }
        if (func) func(relation);
    });
}

void SocialPart::UnfollowFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info, std::function<void(bool)> func) {
    // The callback holds info, so it is still there when the answer comes, even if the list has
    // dropped it.
    changeFriendship(uidOf(*info), Buddy::KCancel, [=, this](const std::shared_ptr<Buddy::GameBuddyOptRsp>& reply) {
        const bool success = succeeded(reply, NoHead::IsFailure);
        if (success) {
            // The new relation is worked out from the known one, not taken from the reply: mutual
            // becomes being followed, a one-sided follow becomes unknown.
            if (const auto* known = loaded_finish.find(uidOf(*info)))
                known->data->set_relation(unfollowed(known->data->relation()));
            RemoveFriend(info);
        }
        if (func) func(success);
        // Comes after func has heard false. If the server did cancel it after all, this takes the
        // friend out of the list.
        if (!reply) readFriendship(uidOf(*info));
    });
}

void SocialPart::readFriendship(std::int64_t uid) {
    LookUserInfo(uid, [this](const PlayerInfo& player) {
        if (!succeeded(player, NoHead::IsFailure)) return;
        const std::shared_ptr<Buddy::GameBuddyInfo> info = buddyInfo(*player);
        // Changes nothing and sends no add or remove event when the list is right already:
        // AddFriend skips a known player, RemoveFriend an unknown one.
        follows(info->follow_action()) ? AddFriend(info) : RemoveFriend(info);
    });
}
