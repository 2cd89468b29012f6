/*
 * Fills a list row and brings it in. RefreshData writes what is known at once, the place and the
 * score, and asks for the card, which showCard adds when it comes. slideIn lets the first rows
 * rise one after the other, and OnRecycle ends whatever movement is still pending.
 */
#include "lobby/ladder/ranking_item.h"

#include <utility>

#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "engine/elements/text.h"
#include "lobby/ladder/leaderboard.h"
#include "lobby/profile/user_info_ctrl.h"
#include "ui/look/head_panel.h"
#include "ui/touch/util_button.h"

void RankingItem::RefreshData(engine::Node& view) {
    constexpr int FirstPlace = 4;
    engine::Node& point = view.at("point");
    Util_Button::Register(point.at("btn").need<engine::Button>(),
                          [uid = player_.uid] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
    point.at("count").need<engine::Text>().setText(std::to_string(Index + FirstPlace));
    // Emptied first, so that no earlier name stands here until the card arrives.
    point.at("name").need<engine::Text>().setText("");
    showScore(point.at("rankinginfo"), board_, player_.score);
    HeadPanel nobody(point.at("Head"));
    player_.askCard([this](const Common::UserBasicInfo& card) { showCard(card); });
    slideIn(point);
    RefreshFinish();
}

void RankingItem::showCard(const Common::UserBasicInfo& card) {
    // The card may come when the row has no view; then there is nothing to write to.
    if (!gameObject) return;
    engine::Text& name = gameObject->at("point/name").need<engine::Text>();
    name.setText(StringPart::ins().EditText(card.nick_name()));
    Util_Text::LimitWidth(name);
    HeadPanel(gameObject->at("point/Head")).LoadInterface(&card, true);
}

void RankingItem::slideIn(engine::Node& point) {
    constexpr engine::Vec2 Below{0, -1600};
    constexpr float SlideSeconds = .2f;
    // A row that has already arrived, or has index 10 or more, goes straight to its place.
    if (std::exchange(arrived_, true) || Index >= SlidingRows) return point.setLocalPosition({});
    point.setLocalPosition(Below);
    slide_ = std::make_shared<tweenPosition>(point, SlideSeconds);
    // The delay grows with the index: row 0 starts at once, row 3 after 0.3 seconds.
    nyFramework::ny_update::doLater(
        timers_, [this] { slide_->MoveTo({}); }, static_cast<float>(Index) * SlidePause);
}

void RankingItem::OnRecycle() {
    // The pending timer uses this row and its slide_, so it has to go before the row does; the
    // destructor comes through here too.
    timers_.clear();
    if (slide_) slide_->Stop();
}
