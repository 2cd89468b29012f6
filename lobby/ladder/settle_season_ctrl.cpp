/*
 * Shows the end of a season: the best three players, the player's own big tier and the pack that
 * it earns. LoadInterface turns the last experience into a big tier, that into a pack, and the
 * pack into the plates and the chest's id in boxid, which Receive later sends. The ranks and the
 * receipt are answered through callbacks that look the panel up again, because it may be closed or
 * gone by then.
 */
#include "lobby/ladder/settle_season_ctrl.h"

#include <algorithm>
#include <string>

#include "core/content/number_cells.h"
#include "core/content/string_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "progress/gift_box.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

constexpr int Places = 3;

std::string seat(int place) {
    return "Top3/item" + std::to_string(place);
}

/// The big tier that the player has reached in the season that is over.
int bigTier() {
    constexpr int InABigTier = 4, Above = 32, Highest = 6;
    const auto tier = DataManager::GetSegment(SeasonPart::ins().lastExp);
    const int id = tier ? tier->ID : 0;
    // Four ids share a big tier, so id 9 gives 9 / 4 = 2. Without a row for the experience the id
    // is 0, and so is the big tier.
    return id < Above ? id / InABigTier : Highest;
}

/// The pack for it in the table of gifts; 0 for none.
int packFor(int bigTier) {
    Loger::Debug(std::to_string(SeasonPart::ins().seasonId));
    const auto row = SeasonPart::ins().rewards();
    Loger::Debug("=========================================season:" + std::to_string(row ? row->ID : 0));
    const auto place = static_cast<std::size_t>(bigTier);
    // The big tier is the index of an entry in the season's rewards, counted from 0, and the
    // entry's second number is the pack.
    return row ? Config::numberIn(row->Rewards, place, 1) : 0;
}

int chestIn(int pack) {
    const auto row = DataManager::GetConfig<Config::data_06_Gift>(pack);
    // An unknown pack counts as one without a chest.
    return row ? boxAmong(row->reward) : -1;
}

}  // namespace

void SettleSeasonCtrl::Init() {
    engine::Node& rewards = child("rewordlist/ScrollView/Viewport");
    pack_ = std::make_unique<SeasonPack>(rewards.at("Content"), rewards.at("item"));
    Util_Button::Register(control<engine::Button>("btn_receive"), [this] { Receive(); });
}

/// Each time anew: another season may have ended.
void SettleSeasonCtrl::Open() {
    BasePanelCtrl::Open();
    if (!pack_) return;
    LoadInterface();
    // The turn is scaled by the time that has passed, so the speed doesn't depend on the frame
    // rate: a full circle takes 360 / 50 = 7.2 seconds.
    ny_update::doUpdate(*this, [light = engine::Ref<engine::Node>(child("light"))](float seconds) {
        constexpr float DegreesInASecond = -50;
        light->setTurn(light->turn() + DegreesInASecond * seconds);
    });
}

void SettleSeasonCtrl::Close() {
    ny_update::RemoveUpdate(*this);
    BasePanelCtrl::Close();
}

void SettleSeasonCtrl::LoadInterface() {
    Util_Button::ActiveButton(control<engine::Button>("btn_receive"), true);
    // The seats are hidden before the ranks are asked for, so that no names of an earlier opening
    // remain and an answer that comes at once isn't hidden again. Without an answer they stay
    // empty.
    for (int place = 0; place < Places; ++place) child(seat(place)).setActive(false);
    SeasonPart::ins().GetSeasonRank([](const std::shared_ptr<const SeasonPart::Ranks>& best) {
        const auto panel = Manager::UIManager::Instance().GetCtrl<SettleSeasonCtrl>(false);
        if (best && panel && panel->gameObject) panel->showBest(*best);
    });

    const int reached = bigTier(), pack = packFor(reached);
    SpriteManager::GetBigSegment(reached, control<engine::Image>("rewordlist/segment"));
    pack_->show(pack);
    boxid = chestIn(pack);
}

void SettleSeasonCtrl::showBest(const SeasonPart::Ranks& best) const {
    // Fewer than three ranks leave the other seats hidden: with two, only item0 and item1 appear.
    for (int place = 0; place < std::min(Places, best.size()); ++place) {
        const Common::UserBasicInfo& player = best[place].user_info();
        engine::Node& view = child(seat(place));
        view.setActive(true);
        view.at("name").need<engine::Text>().setText(StringPart::ins().EditText(player.nick_name()));
        SpriteManager::GetPalyerHead(&player, view.at("headmask/head").need<engine::Image>());
        SpriteManager::GetCountry(player.country(), view.at("country").need<engine::Image>());
        SpriteManager::GetFrame(player.avatar_frame(), view.at("frame").need<engine::Image>());
    }
}

void SettleSeasonCtrl::Receive() {
    // The button is off while the request runs, so a second tap can't send it again. Only a
    // failure turns it back on; success closes the panel.
    Util_Button::ActiveButton(control<engine::Button>("btn_receive"), false);
    SeasonPart::ins().ReciveReward(boxid, [](bool success) {
        const auto panel = Manager::UIManager::Instance().GetCtrl<SettleSeasonCtrl>(false);
        if (!panel || !panel->gameObject) return;
        if (!success) return Util_Button::ActiveButton(panel->control<engine::Button>("btn_receive"), true);
        PopManager::ins().ClosePop();
        // It may have come by another way than the queue.
        panel->Close();
    });
}

}  // namespace HotFixProject::Controller
