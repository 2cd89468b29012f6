/*
 * Fills the prize wheel from the table, blinks its lamps and turns it to a given slot. Turning and
 * blinking run independently, the one on a tween and the other on a timer. A turn swaps its sound
 * halfway and calls back when the wheel has stopped.
 */
#include "lobby/daily/spin_wheel.h"

#include <utility>

#include "core/content/content_ids.h"
#include "core/content/number_cells.h"
#include "core/hub/curves.h"
#include "core/resources/audio_manager.h"
#include "engine/elements/text.h"
#include "progress/daily_spin_part.h"
#include "ui/look/sprite_manager.h"

namespace {

constexpr int Coins = 1_item, Diamonds = 5_item;
constexpr float LampSeconds = .3f;
constexpr int Rounds = 6;

/// A clip for each half of the turn.
constexpr const char *FirstSound = "slot_begin", *SecondSound = "slot_end";

void play(const char* clip) {
    Manager::AudioManager::PlayEffect(clip, 1, -1, true);
}

}  // namespace

void SpinSlot::show(const Config::data_05_SpinReward& row) {
    const int item = Config::numberIn(row.reward, 0, 0);
    // Coins and diamonds show a fixed picture with the amount; other items show their own icon and
    // no number.
    const bool coins = item == Coins, diamonds = item == Diamonds, money = coins || diamonds;
    gameObject->at("coin").setActive(coins);
    gameObject->at("dia").setActive(diamonds);
    gameObject->at("coinumber").setActive(money);
    gameObject->at("icon").setActive(!money);
    if (money)
        gameObject->at("coinumber").need<engine::Text>().setText(std::to_string(Config::numberIn(row.reward, 0, 1)));
    else
        SpriteManager::GetReword(item, gameObject->at("icon").need<engine::Image>());
}

SpinWheel::SpinWheel(engine::Node& menu)
    : lamps_(menu.at("circle/lights/Content")),
      slots_(menu.at("Turntable/Content"), nullptr, false),
      turning_(std::make_shared<tweenRotate>(menu.at("Turntable"))) {
    slots_.Init();
}

void SpinWheel::fill() {
    slots_.Clear();
    // A row for which the list yields no cell is left out.
    for (const auto& row : DataManager::GetConfigs<Config::data_05_SpinReward>())
        if (const auto slot = slots_.Add()) slot->show(*row);
}

void SpinWheel::blink(bool on) {
    // Dropping the old timer first keeps a second call from doubling the pace.
    blinking_.clear();
    litSeconds_ = 0;
    if (!on) return;
    nyFramework::ny_update::doUpdate(blinking_, [this](float seconds) {
        litSeconds_ += seconds;
        // What exceeds the limit is dropped: with frames of .125 seconds the lamps swap at .375.
        if (litSeconds_ < LampSeconds) return;
        litSeconds_ = 0;
        swapLamps();
    });
}

void SpinWheel::swapLamps() {
    bool odd = false;
    // `odd` flips with each lamp. With `oddLit_` false, lamps 0, 2, 4 are lit; the flag then
    // flips, and the next call lights 1, 3, 5.
    for (const auto& lamp : lamps_->children()) lamp->setActive(std::exchange(odd, !odd) == oddLit_);
    oddLit_ = !oddLit_;
}

void SpinWheel::rest() {
    // Stopped before the angle is set, or a running tween would overwrite it.
    turning_->Stop();
    turning_->gameObject->setTurn(0);
}

int SpinWheel::angleOf(int slot, int slots) {
    // Points at the middle of a slot, counted from 0. With 8 slots each takes 45 degrees: slot 0
    // gives 45 * 1 / 2 = 22 and slot 1 gives 45 * 3 / 2 = 67, rounded down. An empty table gives 0
    // instead of a division by zero.
    return slots > 0 ? 360 / slots * (2 * slot + 1) / 2 : 0;
}

void SpinWheel::turnTo(int prize, std::function<void()> stopped) {
    const int slots = static_cast<int>(DataManager::GetConfigs<Config::data_05_SpinReward>().size());
    play(FirstSound);
    // `second` belongs to this one turn and makes the change of sound happen once, at the first
    // step from .5 on. The test uses the progress before easing, not the angle reached.
    turning_->Curve = [easing = nyFramework::ny_animationCurve::easing("ny_ani"), second = false](float v) mutable {
        if (v >= .5f && !std::exchange(second, true)) {
            Manager::AudioManager::StopEffect(FirstSound);
            play(SecondSound);
        }
        if (v >= 1) Manager::AudioManager::StopEffect(SecondSound);
        return easing(v);
    };
    // Six full rounds are taken off the angle: slot 1 of 8 ends at 67 - 2160 = -2093, which looks
    // the same as 67.
    turning_->MoveTo(static_cast<float>(angleOf(prize, slots) - Rounds * 360), std::move(stopped),
                     DailySpinPart::ins().Whirltime);
}
