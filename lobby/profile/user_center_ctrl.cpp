/*
 * Builds the player's profile from smaller panels and keeps them up to date. Init creates the
 * parts, binds the buttons, subscribes to part events and then fills everything once. Later
 * changes arrive by two ways: the listeners redraw a part from the account's data, and OnPartEvent
 * passes the event's own data on to the map list. The red dots on the tabs are renewed along with
 * the data they depend on.
 */
#include "lobby/profile/user_center_ctrl.h"

#include "account/user_part.h"
#include "economy/avatar/avatar_frame_part.h"
#include "economy/rewards/goods_describe_ctrl.h"
#include "lobby/profile/select_head_frame_ctrl.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

// Opened by its name, so this code doesn't depend on the class; whether it is registered is asked
// at run time.
constexpr const char* Wardrobe = "AvatarStoreCtrl";

const Common::UserBasicInfo& ownCard() {
    return UserPart::userinfo->basic_info();
}

/// What can be made of a prop's pieces; those of maps lie in the maps' own tab.
void showPieces(const engine::Data& pressed) {
    const auto entry = pressed.object<Props::PersonalPkgBase>();
    // Entries that hold some other object, or anything but pieces of props, are passed over
    // without a message.
    if (!entry || entry->pkg_content().pkg_typ() != Common::PptpropPieces) return;
    // The dialog is opened first and then told which entry to describe.
    Manager::UIManager::Instance().Open<GoodsDescribeCtrl>();
    Manager::UIManager::Instance().OnMessage<GoodsDescribeCtrl>(GoodsDescribeCtrl::PropFragment, pressed);
}

}  // namespace

void UserCenterCtrl::Init() {
    ScreenCtrl::Init();
    facts_ = std::make_unique<PlayerFacts>(child("userinfo"));
    career_ = std::make_unique<CareerMenu>(child("CareerMenu"));
    medals_ = std::make_unique<MedalMenu>(child("OrderMenu"));
    backpack_ = std::make_unique<BackPackPanel>(child("PackMenu"));
    backpack_->list.itemAction = [](const std::string&, const engine::Data& entry) { showPieces(entry); };
    maps_ = std::make_unique<MapList>(child("MapMenu"), 20, 2);
    // Takes the nodes of career_ and medals_, so those two must exist before it.
    tabs_ = std::make_unique<ProfileTabs>(child("TgMenu"), std::vector<ProfileTabs::Tab>{{"tg_Career", career_->node()},
                                                                                         {"tg_Order", medals_->node()},
                                                                                         {"tg_Back", child("PackMenu")},
                                                                                         {"tg_Map", child("MapMenu")}});
    genders_ = std::make_unique<SelectGenderPanel>(child("SelecGenderMenu"));
    renamer_ = std::make_unique<RenamerMenu>(child("RenamerMenu"));
    bindButtons();
    listen();
    // Events tell only of later changes, so the first state has to be drawn here.
    showPlayer();
    showMedals();
    showBackpack();
    showMapDot();
}

void UserCenterCtrl::bindButtons() {
    // The names are relative to the player's box: "gender" stands for "userinfo/gender".
    const auto bind = [this](const char* button, std::function<void()> action) {
        Util_Button::Register(control<engine::Button>(std::string("userinfo/") + button), std::move(action));
    };
    bind("gender", [this] { genders_->Open(); });
    bind("btn_ren", [this] { renamer_->Open(); });
    bind("frame", [] { Manager::UIManager::Instance().Open<SelectHeadFrameCtrl>(); });
    bind("avatar", [] { Manager::UIManager::Instance().Open(Wardrobe); });
    // Without a registered wardrobe the button is hidden, so it can't lead nowhere.
    child("userinfo/avatar").setActive(Manager::UIManager::Instance().isRegistered(Wardrobe));
}

// --- what changes while it exists ------------------------------------------------------------------------------------

void UserCenterCtrl::listen() {
    // Captures nothing but this, so copies of it can outlive the function in the three listeners
    // below.
    const auto showHead = [this] { facts_->showHead(ownCard()); };
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { showPlayer(); });
    AddPartListner(PartEvent::CHANGE_NAME, [this] { facts_->showName(UserPart::Name()); });
    AddPartListner(PartEvent::CHANGE_GENDER, [this] { facts_->showGender(ownCard().gender()); });
    for (const PartEvent e : {PartEvent::CHANGE_EXP, PartEvent::CHANGE_FRAME, PartEvent::CHANGE_HEAD})
        AddPartListner(e, showHead);
    AddPartListner(PartEvent::CHANGE_MEDAL, [this] { showMedals(); });
    // The map list needs to know which entry changed, so it gets this event through OnPartEvent
    // instead.
    AddPartListner(PartEvent::CHANGE_PACKAGE, [this] {
        showBackpack();
        showMapDot();
    });
    AddPartListner(PartEvent::CHANGE_MAP, [this] { showMapDot(); });
    // A login may change any entry, so the map list is loaded as a whole here and not piece by
    // piece.
    AddPartListner(PartEvent::UPDATA_LOGIN, [this] {
        showBackpack();
        maps_->LoadListView();
        showMapDot();
    });
}

// For events whose data matters; the listeners above take none.
void UserCenterCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    if (e == PartEvent::CHANGE_PACKAGE) maps_->pieceChanged(data);
    if (e == PartEvent::CHANGE_MAP) maps_->mapChanged(data);
}

// Reads userinfo at each call, so facts and statistics come from the same present state.
void UserCenterCtrl::showPlayer() {
    facts_->show(*UserPart::userinfo);
    career_->LoadInterface(UserPart::userinfo->extend_info().game_status());
}

void UserCenterCtrl::showMedals() {
    medals_->LoadInterface(AvatarFramePart::ins().MedalList);
}

void UserCenterCtrl::showBackpack() {
    backpack_->LoadInterface();
    // The dot depends on the package, which is why both are renewed together.
    child("TgMenu/tg_Back/red").setActive(PackagePart::ins().GetHaveCompound());
}

void UserCenterCtrl::showMapDot() {
    child("TgMenu/tg_Map/red").setActive(MapPart::ins().MapTraverseBind());
}

}  // namespace HotFixProject::Controller
