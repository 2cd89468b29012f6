/*
 * Shows a puppet by posing its bones for the current moment of a clip and painting a textured
 * rectangle for each visible slot. The player in the state holds the clip and its time: advance
 * moves that time on, and draw works out the whole pose from it on each call. The lists in the
 * state are as long as the puppet's own, and the methods index them on that understanding, so
 * another puppet has to come in through setPuppet.
 */
#include "engine/elements/skeleton.h"

#include <array>

#include "engine/base/log.h"
#include "engine/drawing/painter.h"
#include "engine/elements/shelf.h"
#include "engine/scene/clip_player.h"
#include "engine/scene/puppet.h"

namespace engine {

struct SkeletonGraphic::State {
    // Time that the player reports while the component is off is dropped, so the animation stands
    // still; calling advance by hand works even then.
    explicit State(SkeletonGraphic& owner)
        : player(owner, [&owner](float seconds) {
              if (owner.on()) owner.advance(seconds);
          }) {}

    ClipPlayer player;
    /// Found when first shown, one for every name in the puppet.
    std::vector<SpritePtr> pictures;
    /// One for every slot; none where the slot shows its own picture.
    std::vector<SpritePtr> replaced;
    /// Kept between frames so that drawing needs no memory.
    std::vector<Transform> bones;

    const SpritePtr& picture(const Puppet& puppet, int index) {
        // The result is a reference, so even "no picture" needs an object that outlasts the call.
        static const SpritePtr nothing;
        if (index == Puppet::none) return nothing;
        SpritePtr& sprite = pictures[static_cast<std::size_t>(index)];
        // A name that is not found leaves the place empty, so the shelf is asked again next time
        // and a picture offered later still appears.
        if (!sprite) sprite = findSprite(puppet.pictures[static_cast<std::size_t>(index)]);
        return sprite;
    }
};

// The state has to exist before setPuppet, which fills its lists.
SkeletonGraphic::SkeletonGraphic(PuppetPtr puppet) : Graphic(false), state_(std::make_unique<State>(*this)) {
    setPuppet(std::move(puppet));
}

// Defined here because unique_ptr can delete the state only where its type is complete.
SkeletonGraphic::~SkeletonGraphic() = default;

void SkeletonGraphic::setPuppet(PuppetPtr puppet) {
    // Without a puppet an empty one stands in, so puppet_ is never null after this and the other
    // methods need not check.
    puppet_ = puppet ? std::move(puppet) : std::make_shared<const Puppet>();
    state_->pictures.assign(puppet_->pictures.size(), nullptr);
    state_->bones.resize(puppet_->bones.size());
    resetToSetup();
}

// --- clips -----------------------------------------------------------------------------------------------------------

bool SkeletonGraphic::has(const std::string& animation) const {
    return puppet_->clip(animation);
}

float SkeletonGraphic::length(const std::string& animation) const {
    const Puppet::Clip* clip = puppet_->clip(animation);
    return clip ? clip->length : 0;
}

std::vector<std::string> SkeletonGraphic::animations() const {
    std::vector<std::string> names;
    for (const auto& [name, clip] : puppet_->clips) names.push_back(name);
    return names;
}

bool SkeletonGraphic::play(const std::string& animation, bool loop, std::function<void()> complete) {
    const Puppet::Clip* clip = puppet_->clip(animation);
    // For an unknown name `complete` is dropped without being run, so a caller who waits for it
    // must look at the result.
    if (clip)
        state_->player.play(*clip, 0, loop, std::move(complete));
    else
        log(LogLevel::Error, node().name() + " has no animation " + animation);
    return clip;
}

const std::string& SkeletonGraphic::playing() const {
    return state_->player.name();
}

float SkeletonGraphic::time() const {
    return state_->player.time();
}

void SkeletonGraphic::resetToSetup() {
    state_->player.stop();
    state_->replaced.assign(puppet_->slots.size(), nullptr);
}

void SkeletonGraphic::advance(float seconds) {
    state_->player.advance(seconds * speed);
}

// --- slots -----------------------------------------------------------------------------------------------------------

bool SkeletonGraphic::hasSlot(const std::string& slot) const {
    return puppet_->slot(slot) != Puppet::none;
}

SpritePtr SkeletonGraphic::slotPicture(const std::string& slot) const {
    const int index = puppet_->slot(slot);
    if (index == Puppet::none) return nullptr;
    const auto place = static_cast<std::size_t>(index);
    if (state_->replaced[place]) return state_->replaced[place];
    const int own = puppet_->slots[place].picture;
    const Puppet::Clip* clip = state_->player.clip();
    // With no clip the slot's own picture counts; with one, its own is what pictureAt falls back
    // on.
    return state_->picture(*puppet_, clip ? clip->slots[place].pictureAt(state_->player.time(), own) : own);
}

void SkeletonGraphic::replaceSlotPicture(const std::string& slot, SpritePtr picture) {
    const int index = puppet_->slot(slot);
    if (index == Puppet::none) return log(LogLevel::Error, node().name() + " has no slot " + slot);
    state_->replaced[static_cast<std::size_t>(index)] = std::move(picture);
}

void SkeletonGraphic::giveBackSlotPicture(const std::string& slot) {
    replaceSlotPicture(slot, nullptr);
}

// --- drawing ---------------------------------------------------------------------------------------------------------

void SkeletonGraphic::draw(Painter& painter) {
    // Empty tracks stand in when no clip is set, so the same code draws the setup pose.
    static const Puppet::BoneTracks still;
    static const Puppet::SlotTracks unchanged;
    const Puppet::Clip* clip = state_->player.clip();
    const float time = state_->player.time();

    std::vector<Transform>& bones = state_->bones;
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const Puppet::Bone& bone = puppet_->bones[i];
        const Puppet::BoneTracks& tracks = clip ? clip->bones[i] : still;
        // Tracks hold changes to the setup pose: moves and turns are added, scales multiplied. The
        // defaults 0 and 1 therefore leave a bone as it was set up; a setup scale of 2 under a
        // track value of .5 gives 1.
        const auto [x, y] = tracks.move.at(time, {0, 0});
        const auto [turn] = tracks.turn.at(time, {0});
        const auto [scaleX, scaleY] = tracks.scale.at(time, {1, 1});
        bones[i] = Transform::of(bone.at + Vec2{x, y}, bone.turn + turn, bone.scale * Vec2{scaleX, scaleY});
        // Parents must come before their children in the puppet's list, since this takes the
        // parent's transform as already worked out in this pass.
        if (bone.parent != Puppet::none) bones[i] = bones[static_cast<std::size_t>(bone.parent)] * bones[i];
    }

    // Slots are painted in the order of the list, so later ones cover earlier ones.
    for (std::size_t i = 0; i < puppet_->slots.size(); ++i) {
        const Puppet::Slot& slot = puppet_->slots[i];
        const Puppet::SlotTracks& tracks = clip ? clip->slots[i] : unchanged;
        const int picture = tracks.pictureAt(time, slot.picture);
        Color tint = color();
        // All three multiply: a graphic at .5, a slot at .8 and a track at .5 give .2.
        tint.a *= slot.alpha * tracks.alpha.at(time, {1})[0];
        // A slot without a picture of its own may be there for the game to fill; a clip can still empty it.
        const SpritePtr& replaced = state_->replaced[i];
        // A replacement thus shows in a slot with no picture if the clip has no picture track for
        // it, but not where such a track says none.
        const bool empty = picture == Puppet::none && !(replaced && tracks.pictures.empty());
        if (empty || tint.a <= 0) continue;
        const SpritePtr& sprite = replaced ? replaced : state_->picture(*puppet_, picture);
        if (!sprite) continue;

        const Transform place = bones[static_cast<std::size_t>(slot.bone)] * Transform::of(slot.at, slot.turn, {1, 1});
        // The slot's size counts, not the sprite's, so a replacement is stretched to the same
        // rectangle.
        const float x = slot.size.x / 2, y = slot.size.y / 2;
        // Positions have y up while texture rows run down, so the upper corners take texture row
        // 0.
        const std::array<Vertex, 4> corners{{{place.apply({-x, y}), tint, {0, 0}},
                                             {place.apply({x, y}), tint, {1, 0}},
                                             {place.apply({x, -y}), tint, {1, 1}},
                                             {place.apply({-x, -y}), tint, {0, 1}}}};
        static constexpr std::array<int, 6> order{0, 1, 2, 0, 2, 3};
        painter.triangles(corners, order, sprite.get());
    }
}

// The copy shares the puppet but gets a state of its own. Player and replacements are copied after
// construction, which resets both; bones and found pictures are left out, since drawing fills them
// again.
std::unique_ptr<Component> SkeletonGraphic::copy() const {
    auto copied = std::make_unique<SkeletonGraphic>(puppet_);
    copied->state_->player.copyFrom(state_->player);
    copied->state_->replaced = state_->replaced;
    copied->speed = speed;
    copied->setColor(color());
    copied->setTakesHits(takesHits());
    return copied;
}

}  // namespace engine
