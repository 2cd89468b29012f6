/*
 * Shows the sign-in days as a list of cells and passes a press on a day to `SignInPart`. A changed
 * table rebuilds the cells through `InitPanel`, while a changed state just tells the existing ones
 * to redraw; both then scroll to the current day.
 */
#include "lobby/daily/sign_in_ctrl.h"

#include "account/events/apps_flyer.h"
#include "core/tools/loger.h"
#include "progress/sign_in_part.h"
#include "ui/panels/followed_table.h"

namespace HotFixProject::Controller {

void SignInCtrl::Init() {
    ScreenCtrl::Init();
    engine::Node& viewport = child("SignInMenu/ScrollView/Viewport");
    signInlist = std::make_unique<ScrollView_Multi<SignInItem>>(viewport.at("Content"), &viewport.at("item"), true);
    signInlist->setView = {.paddingleft = 28, .paddingbottom = 10, .spacing = {10, 0}};
    signInlist->itemAction = [this](const std::string&, const engine::Data& day) {
        // The cell sends its row's ID as the data; anything that is not a whole number becomes day
        // 0.
        take(static_cast<int>(day.integer().value_or(0)));
    };
    AddPartListner(PartEvent::CHANGE_SIGNINSTATE, [this] { refresh(); });
    AddPartListner(PartEvent::UPDATA_LOGIN, [this] { refresh(); });
    InitPanel();
    followTable<Config::data_03_Sigin>("sgnin", &SignInCtrl::InitPanel);
}

void SignInCtrl::InitPanel() {
    Loger::Debug("签到配置有变化！！！！");
    signInlist->Clear();
    for (const auto& row : DataManager::GetConfigs<Config::data_03_Sigin>()) signInlist->Add()->show(row);
    SetRect();
}

void SignInCtrl::SetRect() {
    constexpr int LastDay = 7;
    const int day = SignInPart::ins().ShowSignInDay();
    // Day 3 scrolls to 3, but day 7 goes back to 0.
    signInlist->SetRect(day == LastDay ? 0 : day);
}

void SignInCtrl::refresh() {
    signInlist->ToItemEvent(SignInItem::Update);
    SetRect();
}

void SignInCtrl::take(int day) {
    // Reported at the press, before it is known whether the gift is granted.
    SDK::AppsFlyer::SignIn();
    SignInPart::ins().SignInDaily(day, [this, view = gameObject](bool taken) {
        // The button works again; a gift that was taken changes the days by itself.
        if (!taken && view) signInlist->ToItemEvent(SignInItem::Update);
    });
}

}  // namespace HotFixProject::Controller
