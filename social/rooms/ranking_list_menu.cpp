/*
 * Shows the givers of a voice room on a board with a daily and a weekly tab. Each tab has its own
 * Known record with the room, the time of the last request and the rows. LoadRankList either shows
 * those rows or asks the server, and the answer goes into the record first and onto the board only
 * if its tab still shows.
 */
#include "social/rooms/ranking_list_menu.h"

#include <memory>

#include "account/timer_part.h"
#include "core/startup/app_link.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "social/models/player_lookup.h"
#include "ui/touch/util_button.h"

using namespace GameHallCommon;

namespace {

RankRow rowOf(const GameHall::RankUserBase& giver) {
    const std::int64_t uid = giver.uid();
    // The closure owns the lookup, which therefore lives as long as the row can ask for the card.
    // The uid is copied because giver is only a reference.
    return {uid, giver.score(), [uid, lookup = std::make_shared<PlayerLookup>()](const RankRow::ShowCard& show) {
                lookup->card(uid, show);
            }};
}

}  // namespace

VoiceRoom_RankingListMenu::VoiceRoom_RankingListMenu(engine::Node& menu) : root_(menu), board_(menu, 10) {
    Util_Button::Register(menu.at("UpMenu/btn_Return").need<engine::Button>(), [this] { Close(); });
    bindTab("ToggleGroup/daily", RdtDay);
    bindTab("ToggleGroup/weekly", RdtWeek);
    Close();
}

void VoiceRoom_RankingListMenu::bindTab(const char* tab, Day type) {
    root_->at(tab).need<engine::Toggle>().changed.add(
        [this, type, mark = engine::Ref(root_->at(tab).at("on"))](bool on) {
            mark->setActive(on);
            if (on) LoadRankList(type);
        });
}

engine::Image& VoiceRoom_RankingListMenu::img_bg() const {
    return root_->at("bg").need<engine::Image>();
}

void VoiceRoom_RankingListMenu::Open() {
    root_->setActive(true);
    for (const char* tab : {"daily", "weekly"}) {
        engine::Node& toggle = root_->at("ToggleGroup").at(tab);
        const bool today = toggle.name() == "daily";
        // Set silently, so that the handler from bindTab does not run and load the list as well.
        // Its mark has to be switched by hand for that reason.
        toggle.need<engine::Toggle>().setIsOnSilently(today);
        toggle.at("on").setActive(today);
    }
    LoadRankList(RdtDay);
}

void VoiceRoom_RankingListMenu::readMissing() {
    if (!root_->active() || !known(shown_).rows.empty()) return;
    // Makes the last request look long past; otherwise the limit in LoadRankList could answer with
    // the same empty rows.
    known(shown_).asked = 0;
    LoadRankList(shown_);
}

void VoiceRoom_RankingListMenu::LoadRankList(Day type) {
    constexpr std::int64_t FreshSeconds = 10;
    const VoiceChatPart::Room* room = VoiceChatPart::ins().roomInfo.get();
    if (!room) return;
    shown_ = type;
    Known& known = this->known(type);
    // Another room starts with no rows and asked at 0, so the rows of the former one are not shown
    // for it.
    if (known.room != room->room_id()) known = {.room = room->room_id()};
    // After a request four seconds ago the stored rows are shown again, and no new one is sent.
    if (!TimerPart::CheckTime(TimerPart::timeToSeconds(known.asked), FreshSeconds)) return LoadListData(known.rows);
    board_.Clear();
    root_->at("none").setActive(false);
    // Noted when asking, not when answered, so that switching tabs to and fro does not send a
    // second request meanwhile.
    known.asked = TimerPart::SERVICE_TIME();
    AppLink::instance().loading(true);
    const auto answered = [this, type, &known, asked = known.room, view = root_](const auto& rows) {
        AppLink::instance().loading(false);
        // The view is tested first: known belongs to this menu and may only be read while the view
        // exists. An answer for a room left since then is dropped.
        if (!view || known.room != asked) return;
        if (rows) known.rows = *rows;
        // If the other tab has been chosen meanwhile, the rows are only kept for later.
        if (shown_ == type) LoadListData(known.rows);
    };
    VoiceChatPart::ins().GetRankList(type, answered, RtiWealth);
}

void VoiceRoom_RankingListMenu::LoadListData(const VoiceChatPart::Ranks& rows) {
    constexpr std::size_t Steps = 3;
    std::vector<RankRow> all;
    for (const GameHall::RankUserBase& giver : rows) all.push_back(rowOf(giver));
    // Up to three givers leave "none" visible; the fourth hides it.
    root_->at("none").setActive(all.size() <= Steps);
    board_.LoadListData(Rank::Wealth, std::move(all));
}
