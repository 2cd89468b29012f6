/*
 * Plays one gift from doll to doll: an opening clip, a flight in two halves over an arc, then the
 * arrival clip. PlayGift works out the ends and passes them on to fly and arrive, while timers_
 * holds the waiting steps. The recycle callback returns the object to its maker, either after a
 * fixed time or with the last clip. Clear stops all of it, so the same object can be played again.
 */
#include "match_view/gifts/gift_base.h"

#include <algorithm>
#include <utility>

using nyFramework::ny_update;

namespace Game {
namespace {

/// Of a doll, over the place that it was given.
constexpr float DollHeart = 240;
constexpr float ArcHeight = 100, BurstBelow = 100;
constexpr engine::Vec2 FromNobody{0, -160};

constexpr gift_clips loveToTheLeft{"LOVE5", "LOVE6", "LOVE7", false};
constexpr gift_kind kinds[] = {
    {5001, "love", {"LOVE", "LOVE2", "LOVE3", true}, &loveToTheLeft, .43f, .5f, 5.5f, true},
    {5002, "rose", {"rose", "rose2", "rose3", true}, nullptr, .67f, .5f, 6.5f, true},
    {5003, "bomb", {"bomb1", "bomb2", "bomb3", true}, nullptr, .43f, .3f, 4, false},
    {5004, "fireworks", {nullptr, nullptr, "02", false}, nullptr, 0, 0, 0, true},
};

}  // namespace

const gift_kind* gift_base::kindOf(int id) {
    const auto found = std::ranges::find(kinds, id, &gift_kind::id);
    return found == std::end(kinds) ? nullptr : found;
}

gift_base::gift_base(const gift_kind& kind, engine::Node& copy, std::function<void(gift_base&)> recycle)
    : kind_(kind), sceneObject(copy), skeleton_(copy.at("skeleton")), recycle_(std::move(recycle)), ny(*skeleton_) {
    copy.setLocalPosition({});
    copy.setActive(false);
}

void gift_base::Clear() {
    // Timers and tween go first, as their callbacks would otherwise still play clips or report the
    // arrival of a hidden gift.
    timers_.clear();
    if (tween_position) tween_position->Stop();
    ny.clear();
    if (sceneObject) sceneObject->setActive(false);
}

engine::Vec2 gift_base::above(const engine::Node& doll) const {
    return sceneObject->toLocal(doll.toWorld({0, DollHeart}));
}

void gift_base::PlayGift(const engine::Node* from, const engine::Node& to, std::function<void()> arrived) {
    if (!sceneObject) return;
    const engine::Vec2 end = above(to), start = from ? above(*from) : FromNobody;
    // Clips for the left are used when the kind has them and the target is not to the right: from
    // x 200 to x -100 the gift is turned and its skeleton mirrored.
    const bool turned = kind_.left && start.x >= end.x;
    const gift_clips& clips = turned ? *kind_.left : kind_.clips;
    sceneObject->setActive(true);
    // Counted from the start, not from the arrival: 5.5 seconds for 5001 include .43 of waiting
    // and twice .5 of flight.
    if (kind_.lasts > 0)
        ny_update::doLater(
            timers_, [this] { recycle_(*this); }, kind_.lasts);
    if (!clips.flying) {
        // Between (-200, 300) and (100, 240) it goes off at (-50, 200).
        skeleton_->setLocalPosition({(start.x + end.x) / 2, std::max(start.y, end.y) - BurstBelow});
        return arrive(clips, arrived);
    }
    skeleton_->setScale({turned ? -1.f : 1.f, 1});
    skeleton_->setLocalPosition(start);
    ny.Play(clips.opening, {}, false);
    ny_update::doLater(
        timers_, [=, this, arrived = std::move(arrived)] { fly(clips, start, end, arrived); }, kind_.waits);
}

void gift_base::fly(const gift_clips& clips, engine::Vec2 from, engine::Vec2 to, std::function<void()> arrived) {
    ny.Play(clips.flying, {}, false, clips.flying_loops);
    // The top of the arc lies over the middle, above the higher end: (-200, 300) and (100, 240)
    // give (-50, 400).
    const engine::Vec2 top{(from.x + to.x) / 2, std::max(from.y, to.y) + ArcHeight};
    if (!tween_position) tween_position = std::make_shared<tweenPosition>(*skeleton_, kind_.half_way);
    tween_position->MoveTo(top, [=, this, arrived = std::move(arrived)] {
        tween_position->MoveTo(to, [=, this] { arrive(clips, arrived); });
    });
}

void gift_base::arrive(const gift_clips& clips, const std::function<void()>& arrived) {
    const auto over = [this] { recycle_(*this); };
    // A kind with a fixed time is taken back by the timer in PlayGift, so its last clip must not
    // return it a second time.
    ny.Play(clips.arrival, kind_.lasts > 0 ? ny_spineer::Finish() : over, false);
    if (arrived) arrived();
}

}  // namespace Game
