/*
 * Shows the player's coins and diamonds and keeps both labels in step with part events. Each
 * balance holds the amount last settled on and a getter for the current one, and the difference
 * between them decides whether the label counts up or jumps. The running tweens refer to the bar's
 * own members, so the destructor stops them through Clear.
 */
#include "ui/panels/panel_up_menu.h"

#include <utility>

#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using HotFixProject::Manager::UIManager;
using nyFramework::ny_update;

namespace {

constexpr float CountSeconds = 1;

void show(engine::Text& label, int amount) {
    label.setText(std::to_string(amount));
}

}  // namespace

// panel_ is declared before the balances and so is ready when their tween keys are built from it.
// The prefix keeps the keys of bars on different panels apart.
BalanceBar::BalanceBar(engine::Node& root, bool canReturn, std::string panel)
    : panel_(std::move(panel)),
      coin_{[] { return UserPart::Coin(); }, root.at("Coin/number/Text").need<engine::Text>(), panel_ + "changecoin"},
      diamond_{[] { return UserPart::Diamond(); }, root.at("Diamond/number/Text").need<engine::Text>(),
               panel_ + "changediamond"} {
    const auto button = [&root](const char* path) -> engine::Button& { return root.at(path).need<engine::Button>(); };
    // Without canReturn the button is not even looked up, so the view need not have one.
    if (canReturn) Util_Button::Register(button("btn_Return"), [this] { ReturnEvent(); });
    Util_Button::Register(button("Diamond/btn"), [this] { OpenStoreEvent(); });
    Util_Button::Register(button("Coin/btn"), [this] { AddCoinEvent(); });
    SetCoin();
    SetDiamond();
    for (const PartEvent e : {PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND})
        PartMgr::AddListener(*this, e);
}

void BalanceBar::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::CHANGE_COIN) return ChangeCoin();
    if (e == PartEvent::CHANGE_DIAMOND) return ChangeDiamond();
    // UPDATE_USERINFO ends here: both balances jump to their current amounts, and a count in
    // progress is ended.
    SetCoin();
    SetDiamond();
}

void BalanceBar::set(Balance& balance) {
    ny_update::ClearTweener(balance.key);
    balance.shown = balance.now();
    show(*balance.label, balance.shown);
}

void BalanceBar::ChangeCoin() {
    // Equal amounts can still meet a running count, as when coins rise from 100 to 150 and fall
    // back to 100 before it ends. SetCoin then stops it.
    coin_.shown == coin_.now() ? SetCoin() : change(coin_);
}

void BalanceBar::ChangeDiamond() {
    if (diamond_.shown != diamond_.now()) change(diamond_);
}

void BalanceBar::change(Balance& balance) {
    const double more = static_cast<double>(balance.now()) - balance.shown;
    if (more < 0) return set(balance);
    ny_update::ClearTweener(balance.key);
    // From 100 to 150, more is 50 and the label reads 125 at half time. shown has to stay at 100
    // until the end, because each step adds its part to it.
    ny_update::Tweener(
        balance.key,
        [&balance, more](float part) { show(*balance.label, static_cast<int>(balance.shown + more * part)); },
        CountSeconds, 0,
        [&balance] {
            balance.shown = balance.now();
            show(*balance.label, balance.shown);
        });
}

void BalanceBar::Clear() {
    ny_update::ClearTweener(coin_.key);
    ny_update::ClearTweener(diamond_.key);
}

void BalanceBar::ReturnEvent() {
    // The panel may go with its bar.
    const std::string panel = panel_;
    UIManager::Instance().OnMessage(panel, 1, "Close");
    UIManager::Instance().Close(panel);
}

void BalanceBar::OpenStoreEvent() {
    constexpr int ShowTab = 1, StoreTab = 0;
    UIManager& panels = UIManager::Instance();
    panels.Close(panel_);
    panels.Close("UserCenterCtrl");
    panels.OnMessage("MainCtrl", ShowTab, StoreTab);
}

void BalanceBar::AddCoinEvent() {
    UIManager::Instance().Open("ExchangeCoinCtrl");
}
