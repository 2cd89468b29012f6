/*
 * Manages the activity buttons of the home screen: which are there, how they look, and what a
 * press opens. The constructor ties the buttons to their panels and gates through one table and
 * sets which are visible at first. The other methods bring single buttons up to date from the
 * present state of the game and have to be called again when that changes.
 */
#include "lobby/frame/activities.h"

#include <string>

#include "economy/sdk/first_pay_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "net/endpoint.h"
#include "progress/daily_spin_part.h"
#include "progress/sign_in_part.h"
#include "progress/unlock_part.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using HotFixProject::Manager::UIManager;

namespace {

/// Each is shown as soon as the client has its panel.
constexpr struct {
    const char *button, *panel;
    // Stays 0 for an activity that names no gate.
    int gate = 0;
} activities[] = {
    {"act_qiandao", "SignInCtrl"},
    {"act_zuanpan", "DailySpinCtrl", UnLockPart::DailySpin},
    {"act_Ranking", "RankingListCtrl", UnLockPart::Leaderboards},
    {"act_wool", "InvitationRewardCtrl"},
    {"act_Store", "AvatarStoreCtrl"},
    {"act_FirstPay", "FirstPayCtrl"},
    {"act_Facebook", "BindingFacebookCtrl"},
    {"act_Map", "MapCtrl"},
};

constexpr engine::Color Dimmed{.78f, .78f, .78f, .5f};

void open(const std::string& panel) {
    // A popup may have to wait for the one that is up.
    if (PopManager::ins().isPop(panel)) return PopManager::ins().ShowPop(panel, 1);
    UIManager::Instance().Open(panel);
}

/// The button's own face gives way to its moving icon.
void showFace(engine::Node& button, bool shown) {
    // Only the image's alpha changes, so the node and its children, such as the moving icon, stay
    // active.
    button.need<engine::Image>().setColor({1, 1, 1, shown ? 1.f : 0.f});
}

/// Whether an activity with this panel may be shown at all.
bool known(const char* panel) {
    return UIManager::Instance().isRegistered(panel);
}

}  // namespace

// The place of the binding button is noted here, before `offerFirstPay` can move it.
Activities::Activities(engine::Node& menu, std::function<void(int gate)> closed)
    : menu_(menu), bindingPlace_(menu.at("act_Facebook").offset()) {
    for (const auto& activity : activities) {
        engine::Node& button = menu.at(activity.button);
        button.setActive(known(activity.panel));
        // The gate is asked at the press, so a button starts to open its panel once unlocked
        // without being registered again. The captured reference stays valid because the table is
        // static.
        Util_Button::Register(button.need<engine::Button>(), [&activity, closed] {
            UnLockPart::ins().locked(activity.gate) ? closed(activity.gate) : open(activity.panel);
        });
    }
    // Has to follow the loop, which shows the map button whenever its panel is registered.
    offerMaps(false);
    // Friends bring wool, which is worth something only while it can be cashed out.
    constexpr int NoCashingOut = 1;
    if (Endpoint::withdrawal_switch == NoCashingOut) menu.at("act_wool").setActive(false);
}

void Activities::PlaySigin() const {
    engine::Node& button = menu_->at("act_qiandao");
    // Until today's gift is taken the button shows the red mark and the moving icon; afterwards
    // its own face and the time.
    const bool waits = !SignInPart::ins().SignedIn();
    button.at("red").setActive(waits);
    button.at("icon").setActive(waits);
    button.at("time").setActive(!waits);
    showFace(button, !waits);
}

void Activities::PlayDailySpin() const {
    engine::Node& button = menu_->at("act_zuanpan");
    const bool locked = UnLockPart::ins().locked(UnLockPart::DailySpin);
    // A locked wheel never advertises free spins, even if there are some.
    const bool free = !locked && DailySpinPart::ins().DailySpinNumber() > 0;
    button.at("lock").setActive(locked);
    button.at("red").setActive(free);
    button.at("icon").setActive(free);
    showFace(button, !free);
    // Has to come after `showFace`, which sets the colour to plain white and would undo the
    // dimming.
    if (locked) button.need<engine::Image>().setColor(Dimmed);
}

void Activities::PlayRanking() const {
    engine::Node& button = menu_->at("act_Ranking");
    const bool locked = UnLockPart::ins().locked(UnLockPart::Leaderboards);
    button.at("lock").setActive(locked);
    button.need<engine::Image>().setColor(locked ? Dimmed : engine::Color{1, 1, 1, 1});
}

void Activities::offerBinding(bool offered) const {
    // An offer alone is not enough: without a registered panel the button would have nothing to
    // open.
    menu_->at("act_Facebook").setActive(offered && known("BindingFacebookCtrl"));
}

void Activities::offerMaps(bool offered) const {
    menu_->at("act_Map").setActive(offered && known("MapCtrl"));
}

void Activities::offerFirstPay() const {
    const bool offered = !FirstPayPart::ins().reward && known("FirstPayCtrl");
    engine::Node& button = menu_->at("act_FirstPay");
    button.setActive(offered);
    // The one below moves up, so that no gap stays.
    menu_->at("act_Facebook").setOffset(offered ? bindingPlace_ : button.offset());
}

void Activities::countDown() const {
    // Writes once per call, and only in the state in which `PlaySigin` shows the time.
    if (SignInPart::ins().SignedIn())
        menu_->at("act_qiandao/time/txt").need<engine::Text>().setText(SignInPart::untilNextGift());
}
