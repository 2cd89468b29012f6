#include "engine/scene/clip_player.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/base/guarded.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

std::vector<ClipPlayer*>& all() {
    static std::vector<ClipPlayer*> players;
    return players;
}

}  // namespace

ClipPlayer::ClipPlayer(Component& owner, std::function<void(float)> step) : owner_(owner), step_(std::move(step)) {
    all().push_back(this);
}

ClipPlayer::~ClipPlayer() {
    std::erase(all(), this);
}

void ClipPlayer::play(const Puppet::Clip& clip, float from, bool loop, std::function<void()> complete) {
    stop();
    clip_ = &clip;
    time_ = from;
    loop_ = loop;
    if (complete) complete_ = std::make_shared<std::function<void()>>(std::move(complete));
}

void ClipPlayer::stop() {
    clip_ = nullptr;
    time_ = 0;
    ended_ = false;
    due_ = 0;
    complete_ = nullptr;
}

void ClipPlayer::copyFrom(const ClipPlayer& other) {
    stop();
    clip_ = other.clip_;
    time_ = other.time_;
    loop_ = other.loop_;
    ended_ = other.ended_;
}

void ClipPlayer::advance(float seconds) {
    if (!clip_ || ended_ || seconds == 0) return;
    time_ += seconds;
    const float length = clip_->length;
    if (seconds > 0 ? time_ < length : time_ > 0) return;
    if (!loop_ || length <= 0) {
        time_ = std::clamp(time_, 0.f, std::max(length, 0.f));
        ended_ = !loop_;
        ++due_;
        return;
    }
    const float loops = std::floor(time_ / length);
    time_ -= loops * length;
    due_ += static_cast<int>(std::abs(loops));
}

const std::string& ClipPlayer::name() const {
    static const std::string nothing;
    return clip_ ? clip_->name : nothing;
}

void ClipPlayer::deliver() {
    // The one who waits may play something else, hide the node or destroy it. What is due while hidden waits until the
    // node is shown again.
    const Ref<Component> owner = owner_;
    while (owner && due_ > 0 && owner->node().shown()) {
        --due_;
        const auto complete = ended_ ? std::exchange(complete_, nullptr) : complete_;
        if (complete) guarded(*complete);
    }
}

void advanceAnimations(float seconds) {
    // Only completions may add or remove players, and they come after the loop.
    for (ClipPlayer* player : all())
        if (player->owner_.alive() && player->owner_.node().shown()) player->step_(seconds);

    struct Due {
        Ref<Component> owner;
        ClipPlayer* player;
    };
    static std::vector<Due> due;
    due.clear();
    for (ClipPlayer* player : all())
        if (player->due_ > 0 && player->owner_.alive()) due.push_back({player->owner_, player});
    for (std::size_t i = 0; i < due.size(); ++i)
        if (due[i].owner) due[i].player->deliver();
}

}  // namespace engine
