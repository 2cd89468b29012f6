/*
 * Splits a ranking between the podium and the scrolling list. LoadListData clears the old board,
 * gives the first rows to the steps and hands the others to the list as RankingItems. Dragging
 * stays off until the sliding rows have had their turn, which a timer in timers_ marks.
 */
#include "lobby/ladder/rank_board.h"

#include <algorithm>

#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "lobby/ladder/leaderboard.h"
#include "lobby/profile/user_info_ctrl.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using engine::Image;
using engine::Text;

RankBoard::RankBoard(engine::Node& root, float bottom)
    : steps_(root.at("Top3/Viewport")),
      ranklist(root.at("ScrollView"), {.spacing = 15, .top = 30, .bottom = bottom, .dragable = false}) {
    ranklist.AddItem(root.at("ScrollView/item"));
    Clear();
}

void RankBoard::Clear() {
    // A timer left from the previous board would otherwise allow dragging while the next one is
    // still sliding in.
    timers_.clear();
    winners_.clear();
    if (steps_)
        for (const auto& place : steps_->children()) place->setActive(false);
    ranklist.config.dragable = false;
    ranklist.Clear(false);
}

void RankBoard::LoadListData(Rank::RankingType board, std::vector<RankRow> rows) {
    Clear();
    // With fewer rows than steps, the remaining steps stay hidden as Clear left them, and the list
    // gets nothing.
    const std::size_t steps = std::min(steps_->children().size(), rows.size());
    std::vector<ny_Scrollview::ItemPtr> behind;
    for (std::size_t i = steps; i < rows.size(); ++i) behind.push_back(std::make_shared<RankingItem>(board, rows[i]));
    rows.resize(steps);
    // Stored before any card is asked for, because showWinner works on the kept rows and not on
    // the local vector.
    winners_ = std::move(rows);
    for (std::size_t i = 0; i < steps; ++i) showWinner(*steps_->children()[i], board, winners_[i]);
    if (behind.empty()) return;

    // Worked out before the rows are moved away. Four rows take 4 * 0.1 = 0.4 seconds; 25 rows
    // count as 10 and take one second.
    const float arriving =
        static_cast<float>(std::min<std::size_t>(behind.size(), RankingItem::SlidingRows)) * RankingItem::SlidePause;
    ranklist.SetDatas(std::move(behind), 0);
    nyFramework::ny_update::doLater(
        timers_, [this] { ranklist.config.dragable = true; }, arriving);
}

void RankBoard::showWinner(engine::Node& place, Rank::RankingType board, const RankRow& winner) {
    Util_Button::Register(place.at("headbg").need<engine::Button>(),
                          [uid = winner.uid] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
    winner.askCard([&place, board, score = winner.score](const Common::UserBasicInfo& card) {
        // The step appears only with its card, so a place without a name or head is not shown.
        place.setActive(true);
        Text& name = place.at("name").need<Text>();
        name.setText(StringPart::ins().EditText(card.nick_name()));
        Util_Text::LimitWidth(name);
        showScore(place.at("rankinginfo"), board, score);
        SpriteManager::GetCountry(card.country(), place.at("headbg/country").need<Image>());
        SpriteManager::GetPalyerHead(&card, place.at("headmask/head").need<Image>());
        // Without level info the badge is left as it is.
        if (card.has_level_info())
            SpriteManager::GetSegmentBySeg(card.level_info().exp(), place.at("headbg/dIcon").need<Image>());
    });
}
