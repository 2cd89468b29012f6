/*
 * Runs the panel that turns diamonds into coins. The offers and the rate come from the constants
 * table; a click on an offer sends its diamonds through the list's itemAction to exchange(), which
 * asks the server. The reply's balances go to ToldBalances, while changes of the player's diamonds
 * or data come back as part events that make each offer check again whether it can be paid. A film
 * button offers another way to a reward.
 */
#include "economy/shop/exchange_coin_ctrl.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "economy/owned/told_balances.h"
#include "economy/sdk/ads_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "net/clients/user_coin.h"
#include "ui/look/ny_spineer.h"
#include "ui/panels/followed_table.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

constexpr int Offers = 11009_define, CoinsForDiamond = 10004_define, Film = 7;

/// A named constant as pairs; empty when there is none.
Config::Lists pairs(int id) {
    // The row may be missing, so callers have to check for an empty result before they index it.
    const auto row = DataManager::GetConfig<Config::data_00_define>(id);
    return row ? DataManager::arrylist(row->Value) : Config::Lists();
}

}  // namespace

// --- an offer --------------------------------------------------------------------------------------------------------

void ExchangeCoinCtrl::CoinItem::Awake() {
    Util_Button::Register(gameObject->at("buy").need<engine::Button>(), [this] { SendEvent("play", Data); });
}

void ExchangeCoinCtrl::CoinItem::Init(int diamonds) {
    Data = diamonds;
    const Config::Lists rate = pairs(CoinsForDiamond);
    // The rate's first number is the coins for one diamond: at a rate of 10, an offer of 50
    // diamonds shows 500 coins. Without a rate it shows 0.
    const int coins = rate.empty() || rate[0].empty() ? 0 : rate[0][0] * diamonds;
    gameObject->at("buy/number").need<engine::Text>().setText(std::to_string(diamonds));
    gameObject->at("bg/number").need<engine::Text>().setText(std::to_string(coins));
    // The better of the two offers shows the larger heap.
    gameObject->at("bg/icon/3").setActive(Count == 0);
    gameObject->at("bg/icon/4").setActive(Count == 1);
    // Sets the button for the present balance at once, without waiting for the first change.
    ReceiveEvent("", {});
}

// Event and data are ignored: whatever arrives, the balance is compared again. Having exactly the
// price is enough.
void ExchangeCoinCtrl::CoinItem::ReceiveEvent(const std::string&, const engine::Data&) {
    const bool enough = UserPart::Diamond() >= Data;
    gameObject->at("buy").need<engine::Button>().setInteractable(enough);
    gameObject->at("buy/bg").setActive(!enough);
}

// --- the panel -------------------------------------------------------------------------------------------------------

void ExchangeCoinCtrl::Init() {
    Util_Button::Register(control<engine::Button>("fbg/close"), [this] { Close(); });
    list = std::make_unique<ScrollView_Multi<CoinItem>>(child("fbg/ScrollView/Viewport/Content"),
                                                        &child("fbg/ScrollView/Viewport/item"), true);
    list->setView = {.paddingleft = 50,
                     .paddingright = 30,
                     .paddingtop = 25,
                     .paddingbottom = 25,
                     .spacing = {25, 30},
                     .ConstrainCout = 2};
    list->itemAction = [this](const std::string&, const engine::Data& diamonds) {
        exchange(static_cast<int>(diamonds.integer().value_or(0)));
    };
    // These events only refresh the buttons; the offers themselves stay as they are.
    for (const PartEvent e : {PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO})
        AddPartListner(e, [this] { list->ToItemEvent("change"); });
    showAdvertButton();
    InitList();
    followTable<Config::data_00_define>("exchangecoin", &ExchangeCoinCtrl::InitList);
}

void ExchangeCoinCtrl::showAdvertButton() {
    constexpr int Look = 1;
    constexpr float Width = 400, Below = -100;
    const engine::Ref<engine::Node> button = AdsManager::ins().CreateAds(Film, Look, Width);
    button->setParent(&child("fbg/voideo"));
    button->setLocalPosition({0, Below});
}

void ExchangeCoinCtrl::Destroy() {
    ClosableCtrl::Destroy();
    list.reset();
}

// Also handed to followTable, so it can run on a list that is filled already. It clears first, or
// the offers would stand there twice.
void ExchangeCoinCtrl::InitList() {
    constexpr std::size_t Shown = 2;
    list->Clear();
    const Config::Lists offers = pairs(Offers);
    // The second number of a pair is the diamonds: {1, 60} becomes an offer of 60. Only the first
    // two pairs are looked at, so when one of them is malformed, a third does not take its place.
    for (std::size_t i = 0; i < std::min(offers.size(), Shown); ++i)
        if (offers[i].size() == 2) list->Add()->Init(offers[i][1]);
    const auto film = DataManager::GetConfig<Config::data_16_AdsReward>(Film);
    // Without a proper reward pair the label keeps the text it has.
    if (film && !film->Rewards.empty() && film->Rewards[0].size() == 2)
        control<engine::Text>("fbg/voideo/number").setText(std::to_string(film->Rewards[0][1]));
}

void ExchangeCoinCtrl::exchange(int diamonds) {
    // Without a turn nothing is sent. The callback below holds a copy of the turn, which therefore
    // lives until the answer has been dealt with.
    const OneCall::Turn turn = exchange_.begin();
    if (!turn) return;
    UserCoin::ExchangeReq request;
    request.set_amount(diamonds);
    // Says that the amount is counted in diamonds, not in the coins they bring.
    request.set_category(Common::Diamonds);
    const auto answered = [this, diamonds, turn,
                           panel = gameObject](const std::shared_ptr<UserCoin::ExchangeResp>& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) return toastFailureAndReadAgain(reply);
        SDK::AppsFlyer::ExchangeCoin(diamonds);
        // The answer can come after the panel has gone, and the falling coins need its nodes. The
        // balances below are taken over either way.
        if (panel) letCoinsFall();
        // These are the server's new totals, not differences to add.
        ToldBalances::setMoney(reply->balance().current_gold(), reply->balance().current_diamond());
    };
    GClientUserCoin::Exchange(std::move(request), answered);
}

void ExchangeCoinCtrl::letCoinsFall() {
    constexpr float Seconds = 1.2f;
    child("coin").setActive(true);
    ny_spineer(child("coin")).Play("01");
    // Hides the coins again after 1.2 seconds, so that the next exchange can show them anew.
    nyFramework::ny_update::doLater(
        *this, [this] { child("coin").setActive(false); }, Seconds);
}

}  // namespace HotFixProject::Controller
