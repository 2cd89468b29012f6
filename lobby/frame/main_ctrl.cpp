/*
 * Fills the frame around the lobby's screens and moves between them. Init draws the present state
 * once, then subscribes to events that redraw single parts, and at last sets up the tabs. A choice
 * of tab goes out through ManagerToggle to the tabs; the one that it names answers with its index,
 * and tabChosen opens its screen and slides the mark under it. Ways to panels that the client
 * doesn't have are hidden or switched off.
 */
#include "lobby/frame/main_ctrl.h"

#include <cmath>
#include <numbers>

#include "account/user_part.h"
#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "core/hub/input_manage.h"
#include "core/startup/lobby_link.h"
#include "economy/owned/package_part.h"
#include "lobby/frame/settings_ctrl.h"
#include "progress/map_part.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/look/tweens.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::Text;
using Manager::UIManager;

/// Parts of the frame that lead to another panel. They show as soon as the client has that panel.
constexpr struct {
    const char *part, *panel;
} ways[] = {
    {"UPMenu/Coin/btn", "ExchangeCoinCtrl"},
    {"UPMenu/Diamond/btn", "StoreCtrl"},
};

constexpr const char* ProfilePanel = "UserCenterCtrl";

}  // namespace

void MainCtrl::Init() {
    for (const auto& way : ways) child(way.part).setActive(UIManager::Instance().isRegistered(way.panel));

    // The frame is never closed by its own bar: it gives no panel.
    balances_ = std::make_unique<BalanceBar>(child("UPMenu"), false, "");
    LoadInterface();
    ChangeHeadRead();
    LoadFriendMessage();
    bindButtons();
    listen();
    showTabs();
    // Nothing lies under the lobby that a key could go back to.
    keys_ = InputManage::Add([](int) {});
}

void MainCtrl::Destroy() {
    // The bar was built on a node of this panel, so it goes before the panel does.
    balances_.reset();
    BasePanelCtrl::Destroy();
}

void MainCtrl::OnMessage(int msgId, const engine::Data& msg) {
    // A message without a number becomes -1, which is the index of no tab, and so changes nothing.
    if (msgId == ShowTab && gameObject) ManagerToggle(static_cast<int>(msg.integer().value_or(-1)));
}

void MainCtrl::bindButtons() {
    Button& head = control<Button>("UPMenu/btn_head");
    // The head itself stays in view, as it also shows the player's frame; just its button depends
    // on the profile panel.
    head.setOn(UIManager::Instance().isRegistered(ProfilePanel));
    Util_Button::Register(head, [] { UIManager::Instance().Open(ProfilePanel); });
    Util_Button::Register(control<Button>("UPMenu/btn_menu"), [] {
        // The panel has to be opened before the message is sent, because SettingsCtrl ignores
        // ShowLanguages until its Init has made the view.
        UIManager::Instance().Open<SettingsCtrl>();
        UIManager::Instance().OnMessage<SettingsCtrl>(SettingsCtrl::ShowLanguages, true);
    });
    Util_Button::Register(control<Button>("firstsigin/panel/Button"), [this] { child("firstsigin").setActive(false); });
}

void MainCtrl::listen() {
    // New user data redraws the whole upper part, while the events below redraw just the piece
    // that they name.
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { LoadInterface(); });
    AddPartListner(PartEvent::CHANGE_NAME, [this] { showName(); });
    AddPartListner(PartEvent::CHANGE_EXP, [this] { showTier(); });
    AddPartListner(PartEvent::CHANGE_HEAD, [this] { showHead(); });
    AddPartListner(PartEvent::CHANGE_FRAME, [this] { showFrame(); });
    AddPartListner(PartEvent::CHANGE_SEGMENTREWORD, [this] { showTierReward(); });
    AddPartListner(PartEvent::CHANGE_SEASON, [] { SeasonPart::ins().CheckReawrd(); });
    for (const PartEvent event : {PartEvent::CHANGE_PACKAGE, PartEvent::CHANGE_MAP})
        AddPartListner(event, [this] { ChangeHeadRead(); });
    for (const PartEvent event : {PartEvent::UPDATA_CHATLIST, PartEvent::CHANGE_CHATLIST})
        AddPartListner(event, [this] { LoadFriendMessage(); });
    // After a login the dots are worked out again, as they may still speak of the state before it.
    AddPartListner(PartEvent::UPDATA_LOGIN, [this] {
        ChangeHeadRead();
        LoadFriendMessage();
    });
}

// --- the player ------------------------------------------------------------------------------------------------------

void MainCtrl::LoadInterface() {
    showName();
    showTier();
    showHead();
    showFrame();
    showTierReward();
    control<Text>("UPMenu/star/number").setText(std::to_string(UserPart::STAR()));
}

void MainCtrl::showName() {
    Text& name = control<Text>("UPMenu/tx_Name");
    name.setText(StringPart::ins().EditText(UserPart::Name()));
    // Comes after setText, since the limit concerns the text that is now in the label.
    Util_Text::LimitWidth(name);
}

void MainCtrl::showTier() {
    SpriteManager::GetSegment(UserPart::Level(), control<Image>("UPMenu/btn_head/img_dIcon"));
}

void MainCtrl::showHead() {
    SpriteManager::GetPalyerHead(&UserPart::userinfo->basic_info(), control<Image>("UPMenu/Mask/img_hIcon"));
}

void MainCtrl::showFrame() {
    SpriteManager::GetFrame(UserPart::userinfo->basic_info().avatar_frame(), control<Image>("UPMenu/btn_head"));
}

void MainCtrl::showTierReward() {
    child("DownMenu/Content/tg_segment/anmition/red").setActive(SegmentPart::ins().NotReceive());
}

void MainCtrl::ChangeHeadRead() {
    // One dot stands for two sources: something in the package or a piece for a map. The map is
    // asked only if the package has nothing.
    child("UPMenu/btn_head/red").setActive(PackagePart::ins().GetHaveCompound() || MapPart::ins().MapTraverseBind());
}

void MainCtrl::LoadFriendMessage() {
    child("DownMenu/Content/tg_friend/anmition/red").setActive(LobbyLink::instance().GetHaveNReadMessage());
}

// --- tabs ------------------------------------------------------------------------------------------------------------

void MainCtrl::showTabs() {
    tabs_ = std::make_unique<ScrollView_Multi<LobbyTab>>(child("DownMenu/Content"), nullptr, false);
    // The mark of the chosen tab lies before the tabs.
    constexpr int FirstTab = 1;
    tabs_->Show(FirstTab);
    // Tabs without a registered screen are hidden but stay in the list, so the indices of the
    // others still match LobbyTab::Index.
    for (const auto& tab : tabs_->items())
        tab->gameObject->setActive(UIManager::Instance().isRegistered(LobbyTab::screenOf(tab->Count)));
    // Has to be set before ManagerToggle below, or the answer of the home tab would be lost and no
    // screen would open at the start. An event without an index leads to the home tab.
    tabs_->itemAction = [this](const std::string&, const engine::Data& index) {
        tabChosen(static_cast<int>(index.integer().value_or(LobbyTab::Home)));
    };
    ManagerToggle(LobbyTab::Home);
}

void MainCtrl::ManagerToggle(int index) {
    // Goes to all tabs; each compares the index with its own. The screen is opened later by
    // tabChosen, when the tab has answered.
    tabs_->ToItemEvent(LobbyTab::Choose, index);
}

void MainCtrl::tabChosen(int index) {
    UIManager::Instance().Open(LobbyTab::screenOf(index));
    // The mark takes the tab's x and keeps a fixed height, so the tabs must have their places
    // before one is chosen.
    const engine::Node& tab = *tabs_->items().at(static_cast<std::size_t>(index))->gameObject;
    constexpr float MarkHeight = 11, MarkSeconds = .25f;
    const auto glide =
        tweenPosition::MOVETO(child("DownMenu/Content/Checkmark"), {tab.localPosition().x, MarkHeight}, MarkSeconds);
    // Half a sine wave that starts and ends gently: 0 gives 0, 0.25 about 0.15, 0.5 gives 0.5 and
    // 1 gives 1.
    glide->Curve = [](float v) { return (std::sin((v - .5f) * std::numbers::pi_v<float>) + 1) / 2; };
}

}  // namespace HotFixProject::Controller
