/*
 * Carries out what the timelines of the props ask for, and undoes it afterwards. Play starts a
 * timeline and plans its finish; the timeline then works through timers bound to this object and
 * through helpers that show parts of the template, put copies of them or borrow nodes from
 * elsewhere. These helpers record what they touch in shown_, copies_, tiles_ and guests_. Clear
 * walks those lists, so a new helper that changes the scene must record its work there too.
 */
#include "match_view/props/eprop.h"

#include <utility>

#include "board/session/game_part.h"
#include "board/session/prop_mgr.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/skeleton.h"
#include "match_view/tile_effects.h"

using nyFramework::ny_update;

namespace Game {
namespace {

void place(engine::Node& node, engine::Vec2 at) {
    node.setLocalPosition(at);
    node.setScale(1);
    node.setTurn(0);
    node.setActive(true);
}

}  // namespace

void eProp::Init(engine::Node* copy) {
    settle(copy, Effects);
    // Only direct children are looked at, so a graphic deeper inside a group keeps its state.
    for (const auto& child : copy->children())
        if (child->graphic()) child->setActive(false);
}

void eProp::Play(const prop_play& play, engine::Node& row) {
    // Set before the timeline runs, because a timeline may raise the row at once, as the lamp
    // does.
    moves = row;
    timeline(play);
    // The end follows from the time of the hit and the afterglow, not from the last step of the
    // timeline.
    after(time_of(play).hit + afterglow(), [this] { finish(); });
}

void eProp::Clear() {
    effect_base::Clear();
    // At the scene's end its objects go first.
    for (const Part& part : shown_)
        if (part) part->setActive(false);
    shown_.clear();
    for (auto& [path, copies] : copies_) {
        for (const Part& copy : copies.used)
            if (copy) copy->setActive(false);
        // The hidden copies wait here for the next use of the same path, which saves cloning them
        // again.
        copies.idle.insert(copies.idle.end(), copies.used.begin(), copies.used.end());
        copies.used.clear();
    }
    // The last guest goes first, because its index was taken when the earlier ones had already
    // left. If A and then B are raised from A, B, C, both have index 0; B and then A restores the
    // order, while A and then B would give B, A, C.
    for (; !guests_.empty(); guests_.pop_back()) sendHome(guests_.back());
    tiles_.clear();
}

// --- time ------------------------------------------------------------------------------------------------------------

void eProp::after(float seconds, std::function<void()> step) {
    ny_update::doLater(*this, std::move(step), seconds);
}

void eProp::each(std::size_t count, float seconds, float gap, const std::function<void(std::size_t)>& step) {
    // Each timer holds its own copy of the step, so the caller's function need not outlive this
    // call.
    for (std::size_t i = 0; i < count; ++i) after(seconds + gap * static_cast<float>(i), [step, i] { step(i); });
}

void eProp::during(float seconds, std::function<void(float)> step) {
    ny_update::Tweener(*this, std::move(step), seconds);
}

void eProp::move(const Part& part, engine::Vec2 to, float seconds, Curve curve) {
    // The start is read now and not at the first tick, so the part must be in place before the
    // call. The part is checked at each tick, as its node may be gone by then.
    during(seconds, [part, from = part->localPosition(), to, curve](float v) {
        if (part) part->setLocalPosition(from + (to - from) * (curve ? curve(v) : v));
    });
}

// Works like move, on the scale. From 1 to 1.2, a curve value of .5 gives 1.1; a curve that
// returns to 0 brings the part back to its first size.
void eProp::grow(const Part& part, engine::Vec2 to, float seconds, Curve curve) {
    during(seconds, [part, from = part->scale(), to, curve](float v) {
        if (part) part->setScale(from + (to - from) * (curve ? curve(v) : v));
    });
}

// --- what is seen ----------------------------------------------------------------------------------------------------

float eProp::play(const Part& puppet, const char* clip, bool loop) {
    auto& skeleton = puppet->need<engine::SkeletonGraphic>();
    // Without this, changes that the previous clip made to the pose could show through in the next
    // one.
    skeleton.resetToSetup();
    skeleton.play(clip, loop);
    // The length lets a caller plan what follows the clip.
    return skeleton.length(clip);
}

// This uses the template's own node, so a second call with the same path moves that node instead
// of adding another. Use put where several must be seen at once.
eProp::Part eProp::show(const std::string& path, engine::Vec2 at, const char* clip, bool loop) {
    const Part shown = part(path);
    place(*shown, at);
    if (clip) play(shown, clip, loop);
    shown_.push_back(shown);
    return shown;
}

eProp::Part eProp::copyOf(const std::string& path, engine::Node& parent) {
    Copies& copies = copies_[path];
    Part copy;
    if (copies.idle.empty()) {
        copy = part(path)->clone();
        copy->setParent(&parent);
    } else {
        copy = copies.idle.back();
        copies.idle.pop_back();
        // A reused copy would otherwise keep its old place among the siblings. It also keeps the
        // parent it was cloned for, so a path must stay on one layer.
        copy->setSiblingIndex(parent.children().size());
    }
    copies.used.push_back(copy);
    return copy;
}

eProp::Part eProp::put(const std::string& path, engine::Vec2 at, const char* clip) {
    const Part copy = copyOf(path, *sceneObject);
    place(*copy, at);
    if (clip) play(copy, clip);
    return copy;
}

eProp::Part eProp::put(Layer on, const std::string& path, engine::Vec2 at) {
    const Part copy = copyOf(path, layer(on));
    place(*copy, at);
    return copy;
}

eProp::Part eProp::tile(const star_face& face, engine::Vec2 at) {
    const auto star = std::make_shared<game_star>(cell{}, face.kind, face.fun, face.tempFun);
    GamePart::view()->CreateStar(*star);
    // Holds the star until Clear, as it has no place on the board that would keep it.
    tiles_.push_back(star);
    const Part picture = pictureOf(star);
    picture->setParent(sceneObject.get());
    picture->setLocalPosition(at);
    return picture;
}

void eProp::reveal(cell at, float swollen) {
    gPropMgr::Reveal(at);
    // The picture is looked up after Reveal, and a tile without one simply does not swell.
    if (const Part picture = pictureOf(GamePart::board.GetStar(at))) pulse(*picture, swollen, .3f);
}

eProp::Part eProp::raise(engine::Node& node) {
    // Recorded before setParent, which changes the parent and the index.
    guests_.push_back({node, node.parent(), node.siblingIndex(), node.localPosition(), node.scale()});
    node.setParent(sceneObject.get(), true);
    return node;
}

eProp::Part eProp::raise(cell at) {
    const star_ref& star = GamePart::board.GetStar(at);
    const Part picture = pictureOf(star);
    if (!picture) return nullptr;
    // Must come before raise records the place, or sendHome would return the tile to a point of
    // its fall.
    star->SetToPos();  // it may still fall
    return raise(*picture);
}

void eProp::sendHome(const Guest& guest) {
    if (!guest.node || !guest.home) return;
    guest.node->setParent(guest.home.get());
    guest.node->setSiblingIndex(guest.index);
    // Place and scale are relative to the parent, so they are restored after the node is back
    // under its home.
    guest.node->setLocalPosition(guest.place);
    guest.node->setScale(guest.scale);
}

void eProp::shake() {
    pool().CreateEffect<effect_Camera>().Play();
}

void eProp::hum(int sound, float seconds) {
    pool().CreateEffect<effect_hum>().Play(sound, seconds);
}

}  // namespace Game
