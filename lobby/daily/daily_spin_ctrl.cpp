/*
 * Runs the prize wheel screen, from the press on the button to the reward. A press asks the server
 * for a draw; when it agrees, the price is taken from the local balance, the wheel turns to the
 * drawn slot, and the reward box opens once it has stopped. `enter` moves `spin_` from None to
 * Asked to Turns and back, and sets buttons and price to match. Turns is skipped when the request
 * fails, nothing was drawn, or the screen was closed meanwhile.
 */
#include "lobby/daily/daily_spin_ctrl.h"

#include <utility>

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/number_cells.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/sdk/ads_manager.h"
#include "engine/elements/text.h"
#include "net/clients/activity.h"
#include "progress/daily_spin_part.h"
#include "ui/panels/followed_table.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Text;

constexpr int Coins = 1_item, Diamonds = 5_item;
constexpr engine::Color Affordable{1, 1, 1, 1}, TooDear{1, 0, 0, 1};

// A price in a currency other than these two can never be paid, so a press then does nothing.
bool canPay(const DailySpinPart::Price& price) {
    return (price.currency == Coins && UserPart::Coin() >= price.amount) ||
           (price.currency == Diamonds && UserPart::Diamond() >= price.amount);
}

// Whatever is not coins is taken from the diamonds, so this relies on `canPay` having accepted the
// currency before.
void pay(const DailySpinPart::Price& price) {
    if (price.currency == Coins)
        UserPart::Coin(keptSum(UserPart::Coin(), -price.amount));
    else
        UserPart::Diamond(keptSum(UserPart::Diamond(), -price.amount));
}

// The reply must hold at least one drawn reward; the caller checks that. The box gets the item of
// the drawn table row, or -1 when the table has no such row, and the balances the server reported.
std::shared_ptr<RewardBox> prizeOf(const Activity::CreateTurntableEventRsp& reply) {
    const Activity::TurntableReward& drawn = reply.turntable_reward_list(0);
    const auto slot = DataManager::GetConfig<Config::data_05_SpinReward>(drawn.turntable_id());
    const auto box = std::make_shared<RewardBox>(drawn.reward_list(), slot ? Config::numberIn(slot->reward, 0, 0) : -1);
    box->GoldNumber = kept(reply.current_gold());
    box->DiaNumber = kept(reply.current_diamond());
    return box;
}

}  // namespace

void DailySpinCtrl::Init() {
    ScreenCtrl::Init();
    // Has to exist before `InitSpinList` below, which fills it.
    wheel_ = std::make_unique<SpinWheel>(child("DailySpinMenu"));
    Util_Button::Register(control<Button>("DailySpinMenu/btn_spin"), [this] { DailySpinIng(); });
    AddPartListner(PartEvent::CHANGE_DAILYSPIN, [this] { showPrice(); });
    for (const PartEvent e : {PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO})
        AddPartListner(e, [this] {
            // Changes of the balance during a spin are passed over here; `enter` calls `showPrice`
            // at the end of the spin and catches up on them.
            if (spin_ == Spin::None) showPrice();
        });
    addFilm();
    InitSpinList();
    followTable<Config::data_05_SpinReward>("dailyspinreword", &DailySpinCtrl::InitSpinList);
    followTable<Config::data_00_define>("dailyspincost", &DailySpinCtrl::InitSpinList);
}

void DailySpinCtrl::addFilm() {
    constexpr int Film = 6, Look = 2;
    constexpr float Width = 288;
    const engine::Ref<engine::Node> button = AdsManager::ins().CreateAds(Film, Look, Width);
    button->setParent(gameObject.get());
    button->setLocalPosition({0, -464});
}

void DailySpinCtrl::Open() {
    ScreenCtrl::Open();
    // A turn still under way is left alone: `rest` would stop the tween whose end hands over the
    // prize.
    if (spin_ != Spin::Turns) wheel_->rest();
    wheel_->blink(true);
}

void DailySpinCtrl::Close() {
    // There is no wheel until `Init` has run.
    if (wheel_) wheel_->blink(false);
    ScreenCtrl::Close();
}

void DailySpinCtrl::Escape() {
    // Leaving while the answer is awaited is allowed, because the answer then goes straight to
    // `end` without a turn.
    if (spin_ != Spin::Turns) Close();
}

// --- what it shows ---------------------------------------------------------------------------------------------------

void DailySpinCtrl::InitSpinList() {
    // Runs again when a followed table changes, so it sets both the price and the slots anew.
    const DailySpinPart::Price price = DailySpinPart::Cost();
    control<Text>("DailySpinMenu/btn_spin/pay/amout").setText(std::to_string(price.amount));
    child("DailySpinMenu/btn_spin/pay/coin").setActive(price.currency == Coins);
    child("DailySpinMenu/btn_spin/pay/dia").setActive(price.currency == Diamonds);
    wheel_->fill();
    showPrice();
}

void DailySpinCtrl::showPrice() {
    const int free = DailySpinPart::ins().DailySpinNumber();
    control<Text>("DailySpinMenu/number/Text").setText(std::to_string(free) + " SPIN");
    // The curtain needs both: no free spin left and no spin running. With 0 free spins it is there
    // at rest and goes as soon as a paid spin is asked for; with 2 it stays away.
    child("DailySpinMenu/Image_curtain").setActive(free <= 0 && spin_ == Spin::None);
    child("DailySpinMenu/btn_spin/free").setActive(free > 0);
    child("DailySpinMenu/btn_spin/pay").setActive(free <= 0);
    control<Text>("DailySpinMenu/btn_spin/pay/amout").setColor(canPay(DailySpinPart::Cost()) ? Affordable : TooDear);
}

// The spin button works in None alone, which keeps a second request from starting beside the
// first. The ways out are shut just while the wheel turns. `showPrice` comes last because it reads
// the new `spin_`.
void DailySpinCtrl::enter(Spin spin) {
    spin_ = spin;
    control<Button>("DailySpinMenu/btn_spin").setInteractable(spin == Spin::None);
    for (const char* wayOut : {"UpMenu/btn_Return", "UpMenu/Diamond/btn", "UpMenu/Coin/btn"})
        control<Button>(wayOut).setInteractable(spin != Spin::Turns);
    showPrice();
}

// --- a spin ----------------------------------------------------------------------------------------------------------

void DailySpinCtrl::DailySpinIng() {
    // Decided once and kept for the answer, so that the request and the later booking agree on
    // whether this spin was free, even if the count changes in between.
    const bool free = DailySpinPart::ins().DailySpinNumber() > 0;
    if (!free && !canPay(DailySpinPart::Cost())) return;
    enter(Spin::Asked);
    Activity::CreateTurntableEventReq request;
    request.set_status(free ? Activity::UtsFree : Activity::UtsNormal);
    // `view` tells whether the screen's node is still there when the answer comes; `turn`, `end`
    // and `enter` are called only if it is.
    const auto answered = [this, free,
                           view = gameObject](const std::shared_ptr<Activity::CreateTurntableEventRsp>& reply) {
        if (succeeded(reply, NoHead::IsSuccess)) {
            // A paid spin is booked when the server has agreed, not at the press, so a refused
            // request costs nothing.
            free ? SDK::AppsFlyer::TurnTable(true) : pay(DailySpinPart::Cost());
            DailySpinPart::ins().tell(reply->free_times());
            Loger::Debug("免费次数：" + std::to_string(reply->free_times()));
            const auto& drawn = reply->turntable_reward_list();
            // The server may agree and still name no reward; the player then gets a message and
            // the button back.
            if (!drawn.empty()) {
                for (const Common::RewardItem& item : drawn[0].reward_list())
                    Loger::Debug("=============!id:" + std::to_string(item.id()));
                const auto prize = prizeOf(*reply);
                // Whoever has left the lobby gets it all the same: the box sees to that.
                if (view) isOpen ? turn(drawn[0].turntable_id(), prize) : end(prize);
                return;
            }
            AccountLink::instance().toast(48_text);
            if (view) enter(Spin::None);
            return;
        }
        toastFailureAndReadAgain(reply);
        // The server counts other free spins than the button offered.
        if (reply) DailySpinPart::ins().GetDailyTimeInfo();
        if (view) enter(Spin::None);
    };
    GClientActivity::CreateTurntableEvent(std::move(request), answered);
}

void DailySpinCtrl::turn(int slot, std::shared_ptr<RewardBox> prize) {
    enter(Spin::Turns);
    prize_ = std::move(prize);
    // The member is emptied before `end` runs, so the box is handed over once and not kept
    // afterwards.
    wheel_->turnTo(slot, [this] { end(std::exchange(prize_, nullptr)); });
}

// Both ways finish here, after a turn and without one, and the button works again.
void DailySpinCtrl::end(const std::shared_ptr<RewardBox>& prize) {
    showRewards(prize);
    enter(Spin::None);
}

}  // namespace HotFixProject::Controller
