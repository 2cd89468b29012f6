/*
 * Plays the short effects of a move: bursts, flying stars, cheers, a gathering special, another
 * player's hand, a shaking camera and a held sound. Init sets up the copy it is handed, Play
 * starts an animation, tween or timer, and the last of these calls finish(); a Play with nothing
 * to show calls it at once. Clear takes back what an effect has left running or borrowed, such as
 * a star, tiles, the camera's place or a sound, and the overrides call the base first.
 */
#include "match_view/tile_effects.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/curves.h"
#include "core/hub/frame_hub.h"
#include "engine/base/clock.h"
#include "engine/scene/world.h"
#include "match_view/pulse.h"

using nyFramework::ny_animationCurve;
using nyFramework::ny_update;

namespace Game {

// --- a tile unravels -------------------------------------------------------------------------------------------------

void effect_destroy::Init(engine::Node* copy) {
    settle(copy, UnderEffects);
    skeleton = std::make_unique<ny_spineer>(*copy);
}

void effect_destroy::Play(cell at, int slot) {
    // Slot 0 plays "6", slot 3 plays "4": the animations are not numbered like the seats.
    static constexpr std::array<const char*, 6> bursts{"6", "5", "1", "4", "2", "3"};
    DataManager::PlaySound(8_sound, -1);
    sceneObject->setLocalPosition(pointOf(at));
    // slotOf gives -1 for a kind outside its list; such a tile makes the sound but no burst.
    if (slot < 0 || slot >= static_cast<int>(bursts.size())) return finish();
    skeleton->Play(bursts.at(static_cast<std::size_t>(slot)), [this] { finish(); });
}

// --- a star flies ----------------------------------------------------------------------------------------------------

void effect_score::Init(engine::Node* copy) {
    settle(copy, Effects);
    copy->setSiblingIndex(0);
    copy->at("spine").setActive(false);
    for (const auto& star : copy->at("star").children()) star->setActive(false);
}

void effect_score::Clear() {
    effect_base::Clear();
    // The stars belong to the copy and serve again, so this one is hidden, and the tweens then
    // find star_ empty.
    if (star_) star_->setActive(false);
    star_ = nullptr;
}

void effect_score::Play(cell from, int slot, const engine::Node& target, float pause, float flight) {
    const auto& stars = sceneObject->at("star").children();
    if (slot < 0 || slot >= static_cast<int>(stars.size())) return finish();
    star_ = stars[static_cast<std::size_t>(slot)].get();
    star_->setLocalPosition(pointOf(from));
    star_->setScale(1);
    star_->setActive(true);
    hop();
    // The target hangs elsewhere in the scene, so its place is turned into the space of the star's
    // parent; it is taken before the pause, and a target that moves later is not followed.
    const engine::Vec2 goal = star_->parent()->toLocal(target.worldPosition());
    ny_update::doLater(
        *this, [this, goal, flight] { fly(goal, flight); }, pause);
}

void effect_score::hop() {
    const engine::Vec2 start = star_->localPosition();
    const engine::Vec2 way{engine::visualRandom(-50, 50), engine::visualRandom(-20, 20)};
    ny_update::Tweener(
        *this,
        [this, start, way](float v) {
            if (!star_) return;
            star_->setLocalPosition(start + way * slowing(v));
            // The star shrinks to .8 and flies on at that size, as fly does not touch the scale.
            star_->setScale(1 - .2f * v);
        },
        .2f);
}

void effect_score::fly(engine::Vec2 goal, float seconds) {
    if (!star_) return finish();
    const engine::Vec2 start = star_->localPosition();
    ny_update::Tweener(
        *this,
        [this, start, goal, eased = ny_animationCurve::easing("effect_Score1")](float v) {
            if (star_) star_->setLocalPosition(start + (goal - start) * eased(v));
        },
        seconds, 0, [this] { finish(); });
}

// --- cheers ----------------------------------------------------------------------------------------------------------

void effect_cheer::Init(engine::Node* copy) {
    settle(copy, Effects);
    skeleton = std::make_unique<ny_spineer>(*copy);
}

void effect_cheer::Play(int step) {
    struct Cheer {
        int sound;
        const char* animation;
    };
    static constexpr std::array<Cheer, 3> cheers{{{22_sound, "GOOD"}, {23_sound, "GREAT"}, {21_sound, "EXCELLENT"}}};
    // Steps 1 and 2 give GOOD and GREAT, 3 and above EXCELLENT; 0 or less counts as 1.
    const Cheer& cheer = cheers.at(static_cast<std::size_t>(std::clamp(step - 1, 0, 2)));
    DataManager::PlaySound(cheer.sound, -1);
    skeleton->Play(cheer.animation, [this] { finish(); });
    sceneObject->setLocalPosition({engine::visualRandom(-100, 100), engine::visualRandom(-50, 150)});
    DataManager::PlaySound(12_sound, -1);
}

void effect_cheer::PlayExtraMove(cell at) {
    const engine::Vec2 place = pointOf(at);
    // Kept within 50 of the middle in x and raised by 150: a cell at (200, 100) puts the text at
    // (50, 250).
    sceneObject->setLocalPosition({std::clamp(place.x, -50.f, 50.f), place.y + 150});
    DataManager::PlaySound(15_sound, -1);
    skeleton->Play("EXTRAMOVE", [this] { finish(); });
}

// --- a special comes into being --------------------------------------------------------------------------------------

void effect_newSpecial::Init(engine::Node* copy) {
    settle(copy, Effects);
    skeleton = std::make_unique<ny_spineer>(*copy);
}

void effect_newSpecial::Clear() {
    effect_base::Clear();
    starList.clear();
}

void effect_newSpecial::Play(cell special, std::vector<std::shared_ptr<star_view>> gathered) {
    constexpr float gatherSeconds = .15f;
    DataManager::PlaySound(19_sound, -1);
    // A tile_view destroys its node when it ends, and its tween uses the view, so the effect
    // shares the tiles until Clear to let them arrive.
    starList = std::move(gathered);
    const engine::Vec2 goal = pointOf(special);
    for (const auto& star : starList)
        if (const auto view = std::dynamic_pointer_cast<tile_view>(star)) view->go(goal, gatherSeconds);
    sceneObject->setLocalPosition(goal);
    skeleton->Play("1", {}, true, true);
    // The timer, not the animation, ends the effect, after just the time the tiles need to get
    // there.
    ny_update::doLater(
        *this, [this] { finish(); }, gatherSeconds);
}

// --- another player's hand -------------------------------------------------------------------------------------------

void effect_hand::Init(engine::Node* copy) {
    settle(copy, Effects);
    copy->setLocalPosition(OutOfSight);
    tp = std::make_shared<tweenPosition>(*copy, .3f);
    tp->delay = .5f;
}

void effect_hand::Clear() {
    effect_base::Clear();
    tp->Stop();
}

void effect_hand::Play(cell first, cell second) {
    // It stands at the first cell for the delay, then slides.
    tp->From = pointOf(first);
    tp->To = pointOf(second);
    // The tween begins in the next frame only.
    sceneObject->setLocalPosition(tp->From);
    tp->Play([this] { finish(); });
}

// --- shaking ---------------------------------------------------------------------------------------------------------

void effect_Camera::Clear() {
    effect_base::Clear();
    if (!tp) return;
    tp->Stop();
    // The camera is not the effect's own, so a shake cut short must not leave it out of place.
    if (tp->gameObject) tp->gameObject->setLocalPosition(tp->From);
}

void effect_Camera::Play() {
    engine::Node* camera = engine::World::instance().findByName("UICamera");
    if (!camera) return finish();
    tp = std::make_shared<tweenPosition>(*camera, .5f);
    tp->To = {10, 10};
    tp->Curve = ny_animationCurve::easing("curve_camera");
    tp->Play([this] { finish(); });
}

// --- humming ---------------------------------------------------------------------------------------------------------

void effect_hum::Clear() {
    effect_base::Clear();
    // 0 means that nothing hums; it is set along with the stop, so a second Clear stops nothing.
    if (const int sound = std::exchange(sound_, 0)) DataManager::StopSound(sound);
}

void effect_hum::Play(int sound, float seconds) {
    sound_ = sound;
    DataManager::PlaySound(sound, seconds);
    ny_update::doLater(
        *this,
        [this] {
            // Forgotten before finish(), so that a Clear after it does not stop a sound that has
            // run its time.
            sound_ = 0;
            finish();
        },
        seconds);
}

}  // namespace Game
