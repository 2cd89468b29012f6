/*
 * Keeps the player's avatar frames and medals as the server tells them. Each load replaces its
 * whole list once a successful reply has come, and then calls the caller's callback. While frames
 * load, those that end get a listener at TimerPart, which takes them out again through
 * TimeoutPart. A new season, a reward or a call of Updata leads back into the same loads, and an
 * event tells the others after the list has changed.
 */
#include "economy/avatar/avatar_frame_part.h"

#include <algorithm>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/tools/loger.h"
#include "economy/owned/read_again.h"
#include "net/clients/props.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

namespace {

constexpr float RetrySeconds = 2;
constexpr std::int64_t Never = -1;

// Id and expiry must both match, so one frame id with two expiry times counts as two entries.
bool same(const Props::UserAvatarFrame& a, const Props::UserAvatarFrame& b) {
    return a.avatar_frame_id() == b.avatar_frame_id() && a.expire_unix() == b.expire_unix();
}

auto find(std::vector<Props::UserAvatarFrame>& frames, const Props::UserAvatarFrame& frame) {
    return std::ranges::find_if(frames, [&](const auto& other) { return same(frame, other); });
}

bool holds(const RewardList& rewards, const char* type) {
    return std::ranges::any_of(rewards, [&](const Common::RewardItem& item) { return itemType(item.id()) == type; });
}

}  // namespace

AvatarFramePart& AvatarFramePart::ins() {
    static AvatarFramePart part;
    return part;
}

void AvatarFramePart::Init(const Done& value) {
    AddPartListner(PartEvent::CHANGE_SEASON);
    value(true);
}

void AvatarFramePart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::CHANGE_SEASON) Updata(-1);
}

void AvatarFramePart::LoadFramesInfo(Done finish) {
    const auto answered = [this, finish](const std::shared_ptr<Props::GetUserAvatarFrameListRsp>& reply) {
        FrameList.clear();
        for (const Props::UserAvatarFrame& frame : reply->frames()) {
            if (find(FrameList, frame) != FrameList.end()) continue;
            FrameList.push_back(frame);
            // Never marks a frame without an end, so it needs no listener. The others capture a
            // copy of their entry, because FrameList may have been rebuilt by the time they run
            // out.
            if (frame.expire_unix() != Never)
                TimerPart::ins().AddTimeListener("headframes" + std::to_string(frame.avatar_frame_id()),
                                                 frame.expire_unix(), [this, frame] { TimeoutPart(frame); });
        }
        Loger::Debug("===============用户头像等配置=================");
        if (finish) finish(true);
    };
    askUntil(GClientProps::GetUserAvatarFrameList, {}, {timers_, RetrySeconds}, succeeded(NoHead::IsFailure), answered);
}

void AvatarFramePart::LoadMedalsInfo(Done finish) {
    const auto answered = [this, finish](const std::shared_ptr<Props::GetUserMedalListRsp>& reply) {
        MedalList.assign(reply->medals().begin(), reply->medals().end());
        if (finish) finish(true);
    };
    askUntil(GClientProps::GetUserMedalList, {}, {"loadmedal", RetrySeconds}, succeeded(NoHead::IsFailure), answered);
}

void AvatarFramePart::TimeoutPart(const Props::UserAvatarFrame& item) {
    // The list may have been loaded again since the listener was added. If a frame was extended
    // from 1000 to 2000, the timeout of the 1000 entry finds nothing and the frame stays.
    const auto frame = find(FrameList, item);
    if (frame == FrameList.end()) return;
    FrameList.erase(frame);
    PartMgr::Event(PartEvent::CHANGE_FRAME);
    // With the balances comes the card.
    if (item.avatar_frame_id() == UserPart::userinfo->basic_info().avatar_frame()) readBalancesAgain();
}

void AvatarFramePart::Updata(int id) {
    LoadFramesInfo([](bool) { PartMgr::Event(PartEvent::CHANGE_FRAME); });
    // Updata(-1) refreshes the card whichever frame is worn; Updata(7) does so only if 7 is the
    // frame on it.
    if (id < 0 || id == UserPart::userinfo->basic_info().avatar_frame())
        UserPart::RefreshUserInfo([](bool told) {
            PartMgr::Event(PartEvent::UPDATE_USERINFO);
            if (!told) readBalancesAgain();
        });
}

void AvatarFramePart::readMedals() {
    LoadMedalsInfo([](bool) { PartMgr::Event(PartEvent::CHANGE_MEDAL); });
}

void AvatarFramePart::AddFrames(const RewardList& rewards) {
    // The reward only shows that something was added. The entries with their expiry times come
    // from the server, so the whole list is asked for.
    if (holds(rewards, "avatarframe")) LoadFramesInfo([](bool) { PartMgr::Event(PartEvent::CHANGE_FRAME); });
}

void AvatarFramePart::AddMedals(const RewardList& rewards) {
    if (holds(rewards, "medal")) readMedals();
}
