/*
 * Plays what specials and skills do on the board. A special swells the tile's picture after its
 * pause and blasts at its time; bomb, horizontal and vertical share one routine for this, while
 * lightning sends out bolts that it keeps for later runs. A skill first animates a copy of its
 * button and strikes one second later. The steps are timers of the effect, and the last one, or
 * the end of an animation, gives it back to the pool.
 */
#include "match_view/blasts.h"

#include <array>
#include <cmath>
#include <numbers>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/curves.h"
#include "core/hub/frame_hub.h"
#include "engine/base/clock.h"
#include "engine/elements/controls.h"
#include "match_view/pulse.h"
#include "match_view/tile_effects.h"
#include "match_view/tile_view.h"
#include "ui/look/tweens.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr float Swollen = 1.5f;

}  // namespace

void eSpecial::Clear() {
    effect_base::Clear();
    // At the scene's end its objects go first.
    if (skeleton->gameObject) skeleton->gameObject->setActive(false);
}

// Everything needed from `special` is taken now, because it holds a reference that need not
// outlive the call. The picture may be null when the timer fires, and then nothing swells.
void eSpecial::swell(const firing& special, float seconds, const char* curve) {
    ny_update::doLater(
        *this,
        [picture = pictureOf(special.star), seconds, curve] {
            if (!picture) return;
            const auto tween = std::make_shared<tweenScale>(*picture, seconds);
            if (curve) tween->Curve = nyFramework::ny_animationCurve::easing(curve);
            tween->MoveTo({Swollen, Swollen});
        },
        special.pause);
}

void eSpecial::play(const firing& special, const Blast& blast) {
    // The swelling ends half a second after the call whatever the pause: a pause of .2 leaves .3
    // seconds for it. The pause has to stay below .5.
    swell(special, .5f - special.pause, "curve_special1");
    ny_update::doLater(
        *this,
        [this, blast] {
            if (blast.shakes) pool().CreateEffect<effect_Camera>().Play();
            if (blast.sound) DataManager::PlaySound(blast.sound, -1);
            skeleton->gameObject->setActive(true);
            skeleton->gameObject->setLocalPosition(blast.place);
            skeleton->Play(blast.animation, [this] { finish(); });
        },
        special.time);
}

void eSpecial_bomb::Play(const firing& special) {
    play(special, {"01", pointOf(special.taken.at), 18_sound, true});
}

void eSpecial_horizontal::Play(const firing& special) {
    play(special, {"transverse", pointOf(special.taken.at)});
}

// The animation has the same name as the horizontal one; the two differ in the template that
// name() selects.
void eSpecial_vertical::Play(const firing& special) {
    play(special, {"transverse", pointOf(special.taken.at)});
}

// --- lightning -------------------------------------------------------------------------------------------------------

void eSpecial_light::Play(const firing& special) {
    const float delay = special.pause;
    swell(special, .2f, nullptr);
    std::vector<engine::Vec2> targets;
    // The special's own cell is left out, as a bolt to it would have no length and no direction.
    for (const cell at : special.taken.lightning)
        if (!(at == special.taken.at)) targets.push_back(pointOf(at));
    // The bolts last from the pause until `time`, when the camera effect starts. With a pause of
    // .2 and a time of .7 they play for .5 seconds.
    ny_update::doLater(
        *this,
        [this, targets, from = pointOf(special.taken.at), seconds = special.time - delay] {
            DataManager::PlaySound(16_sound, -1);
            for (const engine::Vec2 to : targets) play_light(from, to, seconds);
        },
        delay);
    ny_update::doLater(
        *this, [this] { pool().CreateEffect<effect_Camera>().Play(); }, special.time);
    // A fixed end, so `time` and the bolts' fading of .15 seconds must fit into two seconds.
    ny_update::doLater(
        *this, [this] { finish(); }, 2);
}

void eSpecial_light::play_light(engine::Vec2 from, engine::Vec2 to, float seconds) {
    constexpr float boltLength = 660;
    static constexpr std::array<const char*, 3> bolts{"electric02", "electric03", "electric04"};
    const engine::Vec2 way = to - from;
    // The bolt is turned from the x axis towards its target, so one straight up gets 90 degrees.
    // Its length sets the scale: a way of 330 gives 330 / 660 = .5.
    const float degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    const char* bolt = bolts.at(static_cast<std::size_t>(engine::visualRandomInt(0, 3)));
    flash(bolt, from, way.length() / boltLength, degrees, seconds);
    // Gone with its tile: the next one is to be seen.
    flash("electric01", to, 1, 0, seconds);
}

void eSpecial_light::flash(const char* animation, engine::Vec2 place, float scale, float turn, float seconds) {
    Bolt& bolt = get_light();
    bolt.node->setLocalPosition(place);
    bolt.node->setScale(scale);
    bolt.node->setTurn(turn);
    // A bolt from an earlier run may have been faded out, so its colour is reset before it plays.
    bolt.skeleton->setColor({});
    bolt.skeleton->Play(animation, seconds, [this, &bolt] {
        constexpr float Fading = .15f;
        ny_update::Tweener(
            *this,
            [&bolt](float v) {
                bolt.skeleton->setColor({1, 1, 1, 1 - v});
            },
            Fading, 0,
            [node = bolt.node] {
                if (node) node->setActive(false);
            });
    });
}

// A bolt stays taken until Clear, even when it has faded. Each target needs two, one for the way
// and one at its end, so seven targets take fourteen.
eSpecial_light::Bolt& eSpecial_light::get_light() {
    for (const auto& bolt : bolts_)
        if (!bolt->used) {
            bolt->used = true;
            bolt->node->setActive(true);
            return *bolt;
        }
    const engine::Ref<engine::Node> node = skeleton->gameObject->clone();
    node->setParent(sceneObject.get());
    // The original spine may be switched off when it is cloned, so the copy is switched on here.
    node->setActive(true);
    bolts_.push_back(std::make_unique<Bolt>(Bolt{node, std::make_unique<ny_spineer>(*node), true}));
    return *bolts_.back();
}

void eSpecial_light::Clear() {
    eSpecial::Clear();
    for (const auto& bolt : bolts_) {
        bolt->skeleton->clear();
        if (bolt->node) bolt->node->setActive(false);
        bolt->used = false;
    }
}

// --- skills ----------------------------------------------------------------------------------------------------------

void eSkill::Clear() {
    effect_base::Clear();
    if (btn_use) btn_use->destroy();
}

// The copy swells for .2 seconds, begins to fade and grow at 1 and is destroyed at 1.5. Without a
// button nothing is shown, but the skill's own timers still bring the strike.
void eSkill::play_use(const engine::Node* button) {
    if (btn_use) btn_use->destroy();
    if (!button) return;
    btn_use = copyOnto(Effects, *button);
    // The button itself is off already, or the player does not know it yet.
    btn_use->setActive(true);
    btn_use->need<engine::Button>().setInteractable(true);
    tweenScale::MOVETO(*btn_use, {1.3f, 1.3f}, .2f);
    if (engine::Node* use = btn_use->find("use")) {
        use->setActive(true);
        tweenRotate::MOVETO(*use, -1000, 1.5f);
    }
    ny_update::doLater(
        *this,
        [this] {
            if (!btn_use) return;
            tweenAlpha::MOVETO(*btn_use, 0, .5f);
            tweenScale::MOVETO(*btn_use, {2, 2}, .5f);
        },
        1);
    ny_update::doLater(
        *this,
        [this] {
            if (btn_use) btn_use->destroy();
        },
        1.5f);
}

void eSKill_hammer::Play(cell at, const engine::Node* button) {
    play_use(button);
    // eSkill::Clear does not hide the spine, so a run that was cut short could have left the
    // hammer in sight.
    skeleton->gameObject->setActive(false);
    ny_update::doLater(
        *this,
        [this, at] {
            engine::Node& hammer = *skeleton->gameObject;
            hammer.setActive(true);
            hammer.setLocalPosition(pointOf(at));
            skeleton->Play("01", [this] {
                skeleton->gameObject->setActive(false);
                finish();
            });
        },
        1);
}

void eSkill_refresh::Play(const engine::Node* button) {
    play_use(button);
    // Hides the effect's own picture while the button plays. The button's copy hangs on the layer,
    // not below this node, and stays visible.
    sceneObject->setActive(false);
    ny_update::doLater(
        *this,
        [this] {
            sceneObject->setActive(true);
            pulse(*sceneObject, 1.3f, .5f);
        },
        1);
    ny_update::doLater(
        *this, [this] { finish(); }, 2);
}

}  // namespace Game
