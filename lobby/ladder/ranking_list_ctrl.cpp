/*
 * Runs the leaderboard screen. Opening it or turning on a tab leads to LoadRankList, which empties
 * the board and asks RankingListPart for the rows of the current type. The answer goes through
 * showBoard to the RankBoard and then to LoadUserRank, which finds the player's own place in the
 * rows or asks for it separately. Since answers may come late, both requests remember the type
 * they were made for and are dropped if it has changed.
 */
#include "lobby/ladder/ranking_list_ctrl.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "lobby/ladder/leaderboard.h"
#include "lobby/ladder/ranking_item.h"
#include "lobby/profile/user_info_ctrl.h"
#include "progress/season_part.h"
#include "ui/look/picture_loader.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/loading_ctrl.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Image;
using engine::Node;
using engine::Text;
using Manager::UIManager;
using nyFramework::ny_update;

constexpr int TabSound = 3_sound;
constexpr const char* Own = "SelfMenu/bg/";

std::vector<RankRow> rowsOf(const std::vector<RankingListPart::Row>& players) {
    std::vector<RankRow> rows;
    // The callback holds its own copy of the row entry, because it may be called after the loop is
    // over. The card is already there, so it is shown at once.
    for (const RankingListPart::Row& player : players)
        rows.push_back({player->user_info().uid(), player->score(),
                        [player](const RankRow::ShowCard& show) { show(player->user_info()); }});
    return rows;
}

/// What the player has gathered for a board, as far as the client knows.
std::int64_t ownScore(Rank::RankingType board) {
    const SeasonPart& season = SeasonPart::ins();
    switch (board) {
        case Rank::Gold:
            return season.lastestCoin;
        case Rank::Charm:
            return season.LatestCharm;
        case Rank::Wealth:
            return season.LatestWealth;
        // Experience is the remaining board, and it is kept with the user and not with the season.
        default:
            return UserPart::EXP();
    }
}

}  // namespace

void RankingListCtrl::Init() {
    ScreenCtrl::Init();
    constexpr float OwnCard = 60;
    board_ = std::make_unique<RankBoard>(*gameObject, OwnCard);
    bindTabs();
    ownHead_ = std::make_unique<HeadPanel>(child(std::string(Own) + "Head"));
    control<Text>(std::string(Own) + "count").setText("");
    // Hidden until showOwnPlace has a score to put there, so that the template's content does not
    // show.
    child(std::string(Own) + "rankinginfo").setActive(false);
    // Needs ownHead_, which is why the panel is created above.
    showOwnCard();
    for (const PartEvent e : {PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_NAME, PartEvent::CHANGE_EXP,
                              PartEvent::CHANGE_FRAME, PartEvent::CHANGE_GENDER})
        AddPartListner(e, [this] { showOwnCard(); });
    AddPartListner(PartEvent::NET_RECONNECT, [this] {
        // Covers a ranking that was lost with the connection. A board that already has winners is
        // left alone.
        if (isOpen && board_->isEmpty()) LoadRankList();
    });
}

void RankingListCtrl::Open() {
    ScreenCtrl::Open();
    LoadRankList();
}

void RankingListCtrl::Close() {
    ScreenCtrl::Close();
    // The board exists only once Init has run.
    if (board_) board_->Clear();
}

void RankingListCtrl::bindTabs() {
    for (const Leaderboard& board : Leaderboard::all()) {
        Node& tab = child(std::string("ToggleGroup/") + board.tab);
        auto& toggle = tab.need<engine::Toggle>();
        // The toggle reports changes only, so the mark for its initial state is set by hand.
        tab.at("Checkmark").setActive(toggle.isOn());
        toggle.changed.add([this, &tab, type = board.type](bool on) {
            tab.at("Checkmark").setActive(on);
            // Changing tabs can report twice, off for the old one and on for the new one. The off
            // call just removes its mark, so the ranking is loaded once.
            if (!on) return;
            DataManager::PlaySound(TabSound);
            // The captured type hides the member of the same name, hence the explicit this.
            this->type = type;
            LoadRankList();
        });
    }
}

// --- a board ---------------------------------------------------------------------------------------------------------

void RankingListCtrl::LoadRankList() {
    UIManager::Instance().Open<LoadingCtrl>();
    // Emptied before asking, so that the old ranking does not stand under the new tab, and a
    // failed request leaves the board empty for the reconnect listener.
    board_->Clear();
    RankingListPart::ins().GetRankList(type, [this, asked = type, view = gameObject](const Rows& rows) {
        // First of all: the ball covers everything, wherever the player is by now.
        UIManager::Instance().Close<LoadingCtrl>();
        // If the player asked for Gold and has since turned to Charm, the Gold rows are dropped
        // here and the answer for Charm fills the board.
        if (view && asked == type) showBoard(rows);
    });
}

void RankingListCtrl::showBoard(const Rows& rows) {
    engine::keepPicture(PictureLoader::untilShown());
    board_->LoadListData(type, rowsOf(rows));
    LoadUserRank(rows);
}

// --- the player himself ----------------------------------------------------------------------------------------------

void RankingListCtrl::LoadUserRank(const Rows& rows) {
    // Rows are in order of place, so index 4 means place 5. The score is taken from the row as
    // well, so that the player's line agrees with the list.
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (rows[i]->user_info().uid() == UserPart::Uid) return showOwnPlace(static_cast<int>(i) + 1, rows[i]->score());
    RankingListPart::ins().GetUserRank(type, [this, asked = type, view = gameObject](int place) {
        // This answer brings a place but no score, so the client's own figure is shown beside it.
        if (view && asked == type) showOwnPlace(place, ownScore(type));
    });
}

void RankingListCtrl::showOwnPlace(int place, std::int64_t score) {
    // Who has nothing yet has no place either, whatever the server says.
    const bool ranked = place > 0 && ownScore(type) > 0;
    control<Text>(std::string(Own) + "count").setText(ranked ? std::to_string(place) : ">500");
    child(std::string(Own) + "rankinginfo").setActive(true);
    showScore(child(std::string(Own) + "rankinginfo"), type, score);
}

void RankingListCtrl::showOwnCard() {
    ownHead_->LoadInterface(&UserPart::userinfo->basic_info());
    Text& name = control<Text>(std::string(Own) + "name");
    name.setText(StringPart::ins().EditText(UserPart::Name()));
    // The width is limited after the text is set, as it depends on the name being shown.
    Util_Text::LimitWidth(name);
}

}  // namespace HotFixProject::Controller
