/*
 * Shows the time left of a turn as a bar that fills up at the start and then shrinks with the
 * round timer, with a countdown, a blinking red picture and a sound near the end. Play runs a
 * short filling animation, whose end hands over to follow; from then on follow reads the round
 * time on every update and sets all the signs from it. When the time is up, follow clears the
 * signs and ends the round itself.
 */
#include "match_view/turn_bar.h"

#include <algorithm>
#include <utility>

#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "core/resources/audio_manager.h"
#include "match_view/pulse.h"

using nyFramework::ny_update;

namespace Game {
namespace {

/// A turn, less what the last move needs to reach the server.
constexpr float FullBar = 29, WarningSeconds = 6;
constexpr int WarningSound = 9_sound;
// The blinking and the countdown's pulse run under these keys instead of the bar's own identity,
// so Stop leaves them alone and the destructor has to clear them by name.
constexpr const char *RedKey = "timer_red", *CountKey = "timeCountBack";

}  // namespace

turn_bar::turn_bar(engine::Node& sliders)
    : rival_(sliders.parent()->at("slider_turn")),
      own_(sliders.parent()->at("slider_turn_1")),
      red_(own_->at("img_process/Image")),
      count_(own_->at("tx_countback")) {
    for (const engine::Ref<engine::Node>& bar : {rival_, own_}) bar->at("tx_process").setActive(false);
    fill(0);
    // Loops from here until the destructor: unseen while v is below .5, seen from there on.
    // Whether red_ is active decides if the blinking shows at all.
    const auto blink = ny_update::Tweener(
        RedKey,
        [red = red_](float v) {
            if (red) red->need<engine::Image>().setAlpha(v < .5f ? 0 : 1);
        },
        .5f);
    if (blink) blink->Play(nyFramework::ny_tweenType::LOOP);
}

turn_bar::~turn_bar() {
    Stop();
    ny_update::ClearTweener(RedKey);
    ny_update::ClearTweener(CountKey);
}

// All three pictures get the same share, so either bar can be shown without a jump, and ResetTimer
// may read the share from just one.
void turn_bar::fill(float share) {
    for (engine::Node* picture : {&rival_->at("img_process"), &own_->at("img_process"), red_.get()})
        picture->need<engine::Image>().setFillAmount(share);
}

void turn_bar::Show(Turn turn) {
    struct Caption {
        int rivalBar, ownBar;
    };
    const Caption caption = turn == Turn::Partner ? Caption{74_text, 74_text} : Caption{78_text, 77_text};
    own_->setActive(turn != Turn::Rival);
    rival_->setActive(turn == Turn::Rival);
    TextManaage::SetTextInfo(caption.rivalBar, rival_->at("tx_process").need<engine::Text>());
    TextManaage::SetTextInfo(caption.ownBar, own_->at("tx_process").need<engine::Text>());
    for (const engine::Ref<engine::Node>& bar : {rival_, own_}) bar->at("tx_process").setActive(true);
}

void turn_bar::Play(Turn turn) {
    Show(turn);
    // A filling or following left from the turn before would write to the same pictures.
    Stop();
    count_->setActive(false);
    red_->setActive(false);

    constexpr float fillSeconds = .5f;
    // Aims at where the bar will stand once the filling is over, so that follow takes over
    // smoothly: 15 seconds left give 14.5 / 29 = .5, and 30 give 29.5 / 29, cut to 1.
    const float share = std::clamp((game_timer::round_time - fillSeconds) / FullBar, 0.f, 1.f);
    ny_update::Tweener(
        *this, [this, share](float v) { fill(share * v); }, fillSeconds, 0,
        [this] { ny_update::doUpdate(*this, [this](float) { follow(); }); });
}

void turn_bar::follow() {
    const float left = game_timer::round_time;
    fill(std::clamp(left / FullBar, 0.f, 1.f));
    if (left <= 0) {
        // Comes before RoundEnd, or the next update would find the time still up and end the round
        // again.
        ny_update::RemoveUpdate(*this);
        countDown(left);
        warn(false);
        red_->setActive(false);
        own_->at("tx_process").setActive(true);
        GamePart::link().hide_hint();
        return GamePart::RoundEnd();
    }
    const bool nearEnd = left < WarningSeconds;
    if (nearEnd) warn(true);
    red_->setActive(nearEnd);
    own_->at("tx_process").setActive(!nearEnd);
    countDown(left);
}

void turn_bar::countDown(float seconds) {
    const bool counts = seconds > 0 && seconds <= WarningSeconds;
    count_->setActive(counts);
    engine::Text& text = count_->need<engine::Text>();
    const std::string number = counts ? std::to_string(static_cast<int>(seconds)) : "";
    // Goes on only when the shown number changes, so it pulses once for each: 5.9 and 5.1 both
    // give 5.
    if (text.text() == number) return;
    text.setText(number);
    if (!counts) return;
    ny_update::ClearTweener(CountKey);
    ny_update::Tweener(
        CountKey,
        [count = count_](float v) {
            if (count) count->setScale(.8f + .5f * thereAndBack(v));
        },
        .5f);
}

void turn_bar::warn(bool on) {
    // follow asks on every update; only a change gets through, so the sound isn't started over and
    // over.
    if (std::exchange(warning_, on) == on) return;
    if (on)
        DataManager::PlaySound(WarningSound, 100);
    else
        ::Manager::AudioManager::StopEffect("warning");
}

void turn_bar::Stop() {
    ny_update::ClearTweener(*this);
    ny_update::RemoveUpdate(*this);
    warn(false);
}

void turn_bar::Hide() {
    for (const engine::Ref<engine::Node>& bar : {rival_, own_}) bar->at("tx_process").setActive(false);
}

void turn_bar::ResetTimer() {
    Stop();
    countDown(0);
    red_->setActive(false);
    // Stop leaves the bar where it was, so it empties from there: from .6, v = .5 gives .3.
    ny_update::Tweener(
        *this,
        [this, from = rival_->at("img_process").need<engine::Image>().fillAmount()](float v) { fill(from * (1 - v)); },
        .2f);
}

}  // namespace Game
