/*
 * Shows the banners for rounds and turns, and the light that runs around the seats when a match
 * starts. Both kinds of banner first choose which parts are visible, then share one path that
 * slides the turn's line in and starts the timer that gives the effect back to its pool. The start
 * effect works out the lit seat from a tween's progress and leaves the lighting itself to its
 * caller's callback.
 */
#include "match_view/banners.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/skeleton.h"
#include "engine/elements/text.h"
#include "match_view/pulse.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr float ShownSeconds = 3, SlideSeconds = .2f, SlideWay = 500;
constexpr int BannerSound = 11_sound, WheelSound = 24_sound, LastRound = 4;

struct TurnLine {
    const char* child;
    int text;
};
/// In the order of turn_bar::Turn.
constexpr TurnLine lines[] = {{"turn_your", 77_text}, {"turn_part", 74_text}, {"turn_oppo", 78_text}};
constexpr int rounds[LastRound] = {135_text, 136_text, 137_text, 138_text};

}  // namespace

void effect_round::Init(engine::Node* copy) {
    settle(copy, Effects);
    copy->setLocalPosition({0, 150});
    for (const TurnLine& line : lines) TextManaage::SetTextInfo(line.text, copy->at(line.child).need<engine::Text>());
}

// Moves the child along x from `from` to 0. Its y is read anew at each step, so the height that
// showTurn sets is kept.
void effect_round::slide(const char* child, float from) {
    const engine::Ref<engine::Node> moved = sceneObject->at(child);
    const auto move = [moved, from](float v) {
        if (moved) moved->setLocalPosition({from * (1 - v), moved->localPosition().y});
    };
    // The tween begins in the next frame only.
    move(0);
    ny_update::Tweener(*this, move, SlideSeconds);
}

void effect_round::showTurn(turn_bar::Turn turn, float height) {
    DataManager::PlaySound(BannerSound, -1);
    for (const TurnLine& line : lines) {
        sceneObject->at(line.child).setActive(false);
        sceneObject->at(line.child).setLocalPosition({0, height});
    }
    const char* shown = lines[static_cast<int>(turn)].child;
    sceneObject->at(shown).setActive(true);
    slide(shown, SlideWay);
}

// Waiting timers go first, so that one from an earlier banner can't end this one before its three
// seconds are over.
void effect_round::end() {
    ny_update::ClearLater(*this);
    ny_update::doLater(
        *this, [this] { finish(); }, ShownSeconds);
}

void effect_round::PlayRound(int round, turn_bar::Turn turn) {
    for (const char* part : {"img_round", "img_line", "round_txt"}) sceneObject->at(part).setActive(true);
    sceneObject->at("band").setActive(false);
    for (const auto& marker : sceneObject->at("img_round").children())
        marker->setActive(marker->name() == std::to_string(round));
    engine::Text& text = sceneObject->at("round_txt").need<engine::Text>();
    // Rounds outside the table use its nearest end: round 0 gets the first text, round 6 the
    // fourth.
    TextManaage::SetTextInfo(rounds[std::clamp(round, 1, LastRound) - 1], text);
    text.setColor(engine::Color::hex(round >= LastRound ? 0xFFFD95 : 0xFFFFFF));
    // What is written on the ribbon comes with it.
    for (const char* part : {"img_round", "round_txt"}) slide(part, -SlideWay);
    showTurn(turn, -60);
    end();
}

void effect_round::PlayTurn(turn_bar::Turn turn) {
    for (const char* part : {"img_round", "img_line", "round_txt"}) sceneObject->at(part).setActive(false);
    sceneObject->at("band").setActive(true);
    showTurn(turn, 0);
    end();
}

void effect_gamestart::Play(int beginner, int seats, std::function<void(int seat)> light, float time) {
    constexpr float WheelSeconds = 2, BeforeIt = 1;
    // A whole number of rounds for two seats and for four.
    constexpr int Rounds = 8;
    sceneObject->at("wheel").need<engine::SkeletonGraphic>().play("1", false);
    // The light counts up to `end` and the remainder gives the seat. With four seats and beginner
    // 2, `end` is 10, and 10 % 4 rests on seat 2.
    const auto run = [this, end = static_cast<float>(beginner + Rounds), seats, light = std::move(light)] {
        DataManager::PlaySound(WheelSound, -1);
        const auto wheel = ny_update::Tweener(
            *this,
            [end, seats, light, lit = 0](float v) mutable {
                const int seat = static_cast<int>(end * v) % seats;
                light(seat);
                // Sounds only when the light moves on to another seat, not at each step of the
                // tween.
                if (std::exchange(lit, seat) != seat) DataManager::PlaySound(WheelSound, -1);
            },
            WheelSeconds);
        if (wheel) wheel->SetCuve(slowing);
    };
    // Without seats the remainder would divide by zero, so the wheel is left out and only the end
    // is timed. The wheel starts after one second and runs for two, so a `time` below three cuts
    // it short.
    if (seats > 0) ny_update::doLater(*this, run, BeforeIt);
    ny_update::doLater(
        *this, [this] { finish(); }, time);
}

}  // namespace Game
