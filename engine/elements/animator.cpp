/*
 * Plays a puppet's clips on the children of a node, always starting from how they were before.
 * play puts back what the last clip moved, lets take record the children that the new one names,
 * starts the player and shows the first pose. After that the player's callback leads through
 * advance to pose, which works out each value from the recorded one and the tracks. putBack
 * restores the records, clears them and stops the player.
 */
#include "engine/elements/animator.h"

#include "engine/base/log.h"
#include "engine/elements/image.h"
#include "engine/elements/shelf.h"
#include "engine/scene/clip_player.h"
#include "engine/scene/graphic.h"
#include "engine/scene/puppet.h"

namespace engine {

struct Animator::State {
    explicit State(Animator& owner)
        : player(owner, [&owner](float seconds) {
              if (owner.on())
                  owner.advance(seconds);
              else
                  owner.state_->putBack();
          }) {}

    /// A child as it was before the clip moved it.
    struct Moved {
        // Tested before each use, as the child may have gone while the clip runs.
        Ref<Node> node;
        // Points into a clip of the puppet, which the animator keeps alive through puppet_.
        const Puppet::BoneTracks* tracks;
        Vec2 offset, scale;
        float turn;
    };
    struct Shown {
        Ref<Graphic> graphic;
        const Puppet::SlotTracks* tracks;
        float alpha;
        // Null when the graphic isn't an Image.
        SpritePtr picture;
    };

    ClipPlayer player;
    std::vector<Moved> moved;
    std::vector<Shown> shown;

    void take(const Node& top, const Puppet& puppet, const Puppet::Clip& clip);
    void pose(const Puppet& puppet);
    void putBack();
};

namespace {

/// A bone's name is the path of a child; "." is the node itself.
Node* childOf(const Node& top, const std::string& path) {
    return path.empty() || path == "." ? const_cast<Node*>(&top) : top.find(path);
}

}  // namespace

// Must run on children in their own state, so after putBack. The clip's bones and slots go by the
// same indices as the puppet's. Those with empty tracks or without a matching child are left out,
// so neither pose nor putBack touches them.
void Animator::State::take(const Node& top, const Puppet& puppet, const Puppet::Clip& clip) {
    for (std::size_t i = 0; i < clip.bones.size(); ++i) {
        Node* node = clip.bones[i].empty() ? nullptr : childOf(top, puppet.bones[i].name);
        if (node) moved.push_back({*node, &clip.bones[i], node->offset(), node->scale(), node->turn()});
    }
    for (std::size_t i = 0; i < clip.slots.size(); ++i) {
        // A slot has no path of its own: it uses the graphic of the child that its bone names.
        const std::string& path = puppet.bones[static_cast<std::size_t>(puppet.slots[i].bone)].name;
        Node* node = clip.slots[i].empty() ? nullptr : childOf(top, path);
        Graphic* graphic = node ? node->graphic() : nullptr;
        if (!graphic) continue;
        const Image* image = dynamic_cast<const Image*>(graphic);
        shown.push_back({*graphic, &clip.slots[i], graphic->alpha(), image ? image->sprite() : nullptr});
    }
}

void Animator::State::pose(const Puppet& puppet) {
    const float time = player.time();
    for (const Moved& one : moved) {
        if (!one.node) continue;
        // The tracks are relative to the record: moves and turns are added, scales and alpha
        // multiplied, so the defaults 0 and 1 change nothing. A recorded scale of 2 with .5 in the
        // track gives 1, however often the pose is repeated.
        const auto [x, y] = one.tracks->move.at(time, {0, 0});
        const auto [scaleX, scaleY] = one.tracks->scale.at(time, {1, 1});
        one.node->setOffset(one.offset + Vec2{x, y});
        one.node->setScale(one.scale * Vec2{scaleX, scaleY});
        one.node->setTurn(one.turn + one.tracks->turn.at(time, {0})[0]);
    }
    for (const Shown& one : shown) {
        if (!one.graphic) continue;
        one.graphic->setAlpha(one.alpha * one.tracks->alpha.at(time, {1})[0]);
        // A clip without pictures leaves the sprite alone, so one that is set from elsewhere
        // during the clip stays; putBack makes the same exception.
        Image* image = one.tracks->pictures.empty() ? nullptr : dynamic_cast<Image*>(one.graphic.get());
        if (!image) continue;
        const int picture = one.tracks->pictureAt(time, Puppet::none);
        image->setSprite(picture == Puppet::none ? one.picture
                                                 : findSprite(puppet.pictures[static_cast<std::size_t>(picture)]));
    }
}

void Animator::State::putBack() {
    for (const Moved& one : moved) {
        if (!one.node) continue;
        one.node->setOffset(one.offset);
        one.node->setScale(one.scale);
        one.node->setTurn(one.turn);
    }
    for (const Shown& one : shown) {
        if (!one.graphic) continue;
        one.graphic->setAlpha(one.alpha);
        if (Image* image = dynamic_cast<Image*>(one.graphic.get()); image && !one.tracks->pictures.empty())
            image->setSprite(one.picture);
    }
    moved.clear();
    shown.clear();
    player.stop();
}

// Without a puppet an empty one steps in, so the other methods can use puppet_ without a check.
Animator::Animator(PuppetPtr puppet)
    : puppet_(puppet ? std::move(puppet) : std::make_shared<const Puppet>()), state_(std::make_unique<State>(*this)) {}

// Defined here because State is incomplete in the header, and unique_ptr needs the whole type to
// delete it.
Animator::~Animator() = default;

bool Animator::play(const std::string& state, float from, float atSpeed, std::function<void()> complete) {
    const Puppet::Clip* clip = puppet_->clip(state);
    if (!clip) {
        log(LogLevel::Error, node().name() + " has no animation " + state);
        return false;
    }
    // Has to come before take: a child at 10 that the old clip moved to 15 would otherwise be
    // recorded at 15 and drift further with each play. It also stops the player, so it can't come
    // after the new start.
    state_->putBack();
    state_->take(node(), *puppet_, *clip);
    speed = atSpeed;
    state_->player.play(*clip, from * clip->length, false, std::move(complete));
    // Shows the starting pose at once, without waiting for the first advance.
    state_->pose(*puppet_);
    return true;
}

const std::string& Animator::playing() const {
    return state_->player.name();
}

float Animator::normalizedTime() const {
    const Puppet::Clip* clip = state_->player.clip();
    // A clip of length 0 gives 0 rather than a division by zero; 1.5 seconds into a clip of 2
    // gives .75.
    return clip && clip->length > 0 ? state_->player.time() / clip->length : 0;
}

bool Animator::has(const std::string& state) const {
    return puppet_->clip(state);
}

float Animator::length(const std::string& state) const {
    const Puppet::Clip* clip = puppet_->clip(state);
    return clip ? clip->length : 0;
}

void Animator::advance(float seconds) {
    const float before = state_->player.time();
    state_->player.advance(seconds * speed);
    // While the time stands still, as at speed 0, the children aren't written to.
    if (state_->player.time() != before) state_->pose(*puppet_);
}

void Animator::disabled() {
    // A hidden one only stands still.
    if (!on()) state_->putBack();
}

// The copy shares the puppet but neither the running clip nor the speed.
std::unique_ptr<Component> Animator::copy() const {
    return std::make_unique<Animator>(puppet_);
}

}  // namespace engine
