/*
 * Draws the heads and frames that a player can pick, and reports what he does with them. A press
 * does not change the look by itself: it goes out through SendEvent, and the item lifts or marks
 * itself when ReceiveEvent brings the news with an id. FrameItem adds a countdown that ends with a
 * TimeOut report.
 */
#include "lobby/profile/look_item.h"

#include <fmt/format.h>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Button;

// Looked up at each call, so an item is compared with what the player wears at that moment.
const Common::UserBasicInfo& ownCard() {
    return UserPart::userinfo->basic_info();
}

}  // namespace

void LookItem::Awake() {
    constexpr float LiftSeconds = .1f;
    // Lifts are reckoned from this position, so repeated ones don't add up.
    rest_ = part().localPosition();
    move_ = std::make_shared<tweenPosition>(part(), LiftSeconds);
    grow_ = std::make_shared<tweenScale>(part(), LiftSeconds);
    // The id is read when the button is pressed, so an item that was shown anew reports its
    // present id.
    Util_Button::Register(gameObject->need<Button>(), [this] { SendEvent(Tap, id_); });
    Util_Button::Register(gameObject->at("btn_play").need<Button>(), [this] { SendEvent(Use, id_); });
}

void LookItem::showAs(int id, bool used) {
    id_ = id;
    part().at("yes").setActive(used);
    gameObject->at("btn_play").setActive(false);
    part().setLocalPosition(rest_);
    part().setScale(1);
}

void LookItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    // Nobody, which is -1, matches no item as long as ids aren't negative, so it lowers them all.
    const bool own = data.integer() == id_;
    if (event == Tapped) {
        lift(own);
        gameObject->at("btn_play").setActive(own);
    } else if (event == InUse) {
        part().at("yes").setActive(own);
        if (own) gameObject->at("btn_play").setActive(false);
    }
}

void LookItem::lift(bool up) {
    constexpr float LiftedSize = 1.1f;
    // Above its neighbours, over which it grows.
    if (up) gameObject->setSiblingIndex(gameObject->parent()->children().size() - 1);
    // It grows towards both sides: the lower edge stays where it is.
    const float rise = up ? part().size().y * (LiftedSize - 1) / 2 : 0;
    // At a height of 200 the growth is 20, half of it downwards, so the part rises by 10.
    move_->MoveTo(rest_ + engine::Vec2{0, rise});
    grow_->MoveTo(up ? engine::Vec2{LiftedSize, LiftedSize} : engine::Vec2{1, 1});
}

void HeadItem::show(int id) {
    showAs(id, ownCard().game_doll() == id);
    engine::Image& face = part().at("icon").need<engine::Image>();
    if (id != 0) return SpriteManager::GetSystemHead(id, face);
    // A copy, because its doll is set to 0 for the drawing while the player's own card must keep
    // the one he wears.
    Common::UserBasicInfo picture = ownCard();
    picture.set_game_doll(0);
    SpriteManager::GetPalyerHead(&picture, face);
}

void FrameItem::show(int id, std::int64_t end) {
    showAs(id, ownCard().avatar_frame() == id);
    SpriteManager::GetFrame(id, part().at("icon").need<engine::Image>());
    end_ = end;
    part().at("time").setActive(end != Never);
    // The item may still be counting for the frame it showed before.
    timers_.clear();
    if (end != Never)
        nyFramework::ny_update::doInterval(
            timers_, [this](int) { tick(); }, 1);
}

void FrameItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    // The base class shows the play button on the tapped item, so hiding it has to come
    // afterwards.
    LookItem::ReceiveEvent(event, data);
    // What is worn already can't be put on.
    if (event == Tapped && id_ == ownCard().avatar_frame()) gameObject->at("btn_play").setActive(false);
}

void FrameItem::OnRecycle() {
    timers_.clear();
    LookItem::OnRecycle();
}

void FrameItem::tick() {
    if (!gameObject->shown()) return;
    const std::int64_t left = end_ - TimerPart::SERVICE_TIME_SECOND();
    engine::Text& label = part().at("time/txt").need<engine::Text>();
    // Seconds are dropped: 93784 left gives "1d:2h:3m".
    if (left > 0) return label.setText(fmt::format("{}d:{}h:{}m", left / 86400, left % 86400 / 3600, left % 3600 / 60));
    label.setText("0d:00:00");
    // Stops the countdown, so the end is reported once for each time the frame is shown.
    timers_.clear();
    SendEvent(TimeOut, id_);
}
