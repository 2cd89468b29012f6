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
    const Common::UserBasicInfo& card = player_->user_info();
    Util_Button::Register(point.at("btn").need<engine::Button>(),
                          [uid = card.uid()] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
    point.at("count").need<engine::Text>().setText(std::to_string(Index + FirstPlace));
    engine::Text& name = point.at("name").need<engine::Text>();
    name.setText(StringPart::ins().EditText(card.nick_name()));
    Util_Text::LimitWidth(name);
    showScore(point.at("rankinginfo"), board_, player_->score());
    HeadPanel(point.at("Head")).LoadInterface(&card, true);
    slideIn(point);
    RefreshFinish();
}

void RankingItem::slideIn(engine::Node& point) {
    constexpr engine::Vec2 Below{0, -1600};
    constexpr float SlideSeconds = .2f;
    if (std::exchange(arrived_, true) || Index >= SlidingRows) return point.setLocalPosition({});
    point.setLocalPosition(Below);
    slide_ = std::make_shared<tweenPosition>(point, SlideSeconds);
    nyFramework::ny_update::doLater(
        timers_, [this] { slide_->MoveTo({}); }, static_cast<float>(Index) * SlidePause);
}

void RankingItem::OnRecycle() {
    timers_.clear();
    if (slide_) slide_->Stop();
}
