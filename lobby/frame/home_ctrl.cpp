/*
 * Ties the home screen together: it turns presses on the pages into matches, keeps the offers of
 * the day up to date and draws the player's tier and winning streak. Init builds the pages and the
 * activities, then subscribes to events that redraw the parts they touch. A press goes through
 * choose, which turns closed gates away with a tip and passes ranked and coin matches on to
 * MatchPart by way of EventpCount. The tip's timer and the countdown are registered under this
 * object, so Close and Destroy have to take them back.
 */
#include "lobby/frame/home_ctrl.h"

#include <string>

#include "account/social_login.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/startup/lobby_link.h"
#include "core/tools/loger.h"
#include "economy/sdk/first_pay_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "match/search/prop_ctrl.h"
#include "progress/unlock_part.h"
#include "ui/look/copied_look.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Image;
using engine::Text;
using Manager::UIManager;
using nyFramework::ny_update;

const std::string Ranked = "ScrollView/Viewport/Content/item1/Mune/";

/// The gates whose opening shows at once.
constexpr UnLockPart::Gate gates[] = {UnLockPart::DailySpin, UnLockPart::Leaderboards, UnLockPart::CoinMatch,
                                      UnLockPart::MatchOfFour};

}  // namespace

void HomeCtrl::Init() {
    pages_ = std::make_unique<HomePages>(*gameObject);
    activities_ = std::make_unique<Activities>(child("ActivityMune"), [this](int gate) { showTip(gate); });
    // The handler may keep a reference to way, because ways() gives a view of a constant table
    // that lasts as long as the program.
    for (const WayIntoMatch& way : HomePages::ways())
        Util_Button::Register(pages_->buttonOf(way).need<engine::Button>(), [this, &way] { choose(way); });
    // Comes after both members are made, since the listeners use them without a check.
    listen();

    activities_->PlaySigin();
    activities_->PlayDailySpin();
    activities_->PlayRanking();
    Loger::Debug(std::string("FirstPayPart.ins.reward") + (FirstPayPart::ins().reward ? "True" : "False"));
    activities_->offerFirstPay();
    // A Google account may be tied to Facebook as well, but its player is not greeted with that.
    activities_->offerBinding(!SDK::isFacebook() && !SDK::isGoogle());
    Grad();
    showStreak();
}

void HomeCtrl::listen() {
    // Later events withdraw the offer for Facebook alone, so a player with a Google account gets
    // it with the next update of his data or login.
    const auto offerBinding = [this] { activities_->offerBinding(!SDK::isFacebook()); };
    AddPartListner(PartEvent::CHANGE_EXP, [this] { Grad(); });
    AddPartListner(PartEvent::CHANGE_SIGNINSTATE, [this] { activities_->PlaySigin(); });
    AddPartListner(PartEvent::CHANGE_FIRSTPAY, [this] { activities_->offerFirstPay(); });
    AddPartListner(PartEvent::CHANGE_DAILYSPIN, [this] { activities_->PlayDailySpin(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this, offerBinding] {
        Grad();
        showStreak();
        offerBinding();
    });
    AddPartListner(PartEvent::UPDATA_LOGIN, [this, offerBinding] {
        activities_->PlaySigin();
        activities_->PlayDailySpin();
        activities_->PlayRanking();
        activities_->offerFirstPay();
        offerBinding();
        pages_->ResetPage();
    });
    // These listeners are taken back in Destroy by the list in gates. A gate that is added here
    // has to be added there too, or its callback would outlive the panel.
    UnLockPart& locks = UnLockPart::ins();
    locks.AddListener(UnLockPart::DailySpin, [this] { activities_->PlayDailySpin(); });
    locks.AddListener(UnLockPart::Leaderboards, [this] { activities_->PlayRanking(); });
    for (const auto gate : {UnLockPart::CoinMatch, UnLockPart::MatchOfFour})
        locks.AddListener(gate, [this] { pages_->ResetPage(); });
}

void HomeCtrl::Open() {
    BasePanelCtrl::Open();
    // Before Init or after Destroy there are no pages, and then neither the animations nor the
    // countdown may start.
    if (!pages_) return;
    pages_->ResetPage();
    ny_update::doUpdate(*this, [this](float) { activities_->countDown(); });
}

// The tip is hidden while the panel is still open, which also drops its timer; the countdown stops
// until the next Open.
void HomeCtrl::Close() {
    hideTip();
    ny_update::RemoveUpdate(*this);
    BasePanelCtrl::Close();
}

void HomeCtrl::Destroy() {
    for (const auto gate : gates) UnLockPart::ins().RemoveListener(gate);
    ny_update::ClearLater(*this);
    ny_update::RemoveUpdate(*this);
    pages_.reset();
    BasePanelCtrl::Destroy();
}

void HomeCtrl::OnMessage(int msgId, const engine::Data& msg) {
    // A message that comes before Init is dropped, and one without a truth value counts as false.
    if (msgId == OfferMaps && activities_) activities_->offerMaps(msg.boolean().value_or(false));
}

// --- into a match ----------------------------------------------------------------------------------------------------

void HomeCtrl::choose(const WayIntoMatch& way) {
    // The gate is asked first, so a closed way shows its tip and neither moves its puppet nor
    // touches the chosen match. An invitation leaves for the room before EventpCount and so keeps
    // the former choice in MatchPart. A coin match sets its choice first and then opens the panel
    // for the bet.
    if (UnLockPart::ins().locked(way.gate)) return showTip(way.gate);
    pages_->pressed(way);
    if (way.type == Common::GptInvitation) return LobbyLink::instance().BuildRoom();
    EventpCount(way.type, way.players);
    if (way.type == Common::GptCoin) UIManager::Instance().Open<PlaceBetsIconCtrl>();
}

void HomeCtrl::EventpCount(Common::GamePlayType type, int pCount) {
    MatchPart& match = MatchPart::ins();
    // Count and type are set before PropCtrl opens and preLoadPanel runs, so that both find the
    // new choice.
    match.pCount = pCount;
    match.gamePlayType = type;
    Loger::Debug("===============type:" + Common::GamePlayType_Name(type) +
                 "=============pcount:" + std::to_string(pCount));
    if (type == Common::GptIntegral) UIManager::Instance().Open<PropCtrl>();
    match.preLoadPanel();
}

// --- closed gates ----------------------------------------------------------------------------------------------------

void HomeCtrl::showTip(int gate) {
    // Drops the timer of an earlier tip. Without this, a second tip shown 0.8 seconds after the
    // first would vanish after 0.2 seconds.
    hideTip();
    control<Text>("tip/txt").setText(UnLockPart::GetTips(gate));
    child("tip").setActive(true);
    ny_update::doLater(
        *this, [this] { hideTip(); }, 1);
}

void HomeCtrl::hideTip() {
    ny_update::ClearLater(*this);
    if (gameObject) child("tip").setActive(false);
}

// --- the player's progress -------------------------------------------------------------------------------------------

void HomeCtrl::Grad() {
    const int exp = UserPart::EXP();
    const DataManager::GradeInfo tiers(exp);
    // Without a tier for these points the card stays as it is.
    if (!tiers.nowdata) return;
    const int from = tiers.nowdata->Exp, to = tiers.nextdata->Exp;
    const std::string card = Ranked + "segment/";
    const auto write = [&](const char* label, const std::string& text) { control<Text>(card + label).setText(text); };
    write("last/tx_segment", std::to_string(from));
    write("next/tx_segment", std::to_string(to));
    write("current/tx_segment", std::to_string(exp) + "/" + std::to_string(to));
    // The bar fills by the share of the way between the two tiers: with 150 points between 100 and
    // 300 it is (150 - 100) / (300 - 100) = 0.25, while the label reads 150/300. Equal bounds give
    // a full bar and avoid a division by zero.
    control<Image>(card + "sSlider/slider")
        .setFillAmount(from == to ? 1 : static_cast<float>(exp - from) / static_cast<float>(to - from));
    SpriteManager::GetSegment(tiers.nowdata->ID, control<Image>(card + "last/img_sIcon"));
    SpriteManager::GetSegment(tiers.nextdata->ID, control<Image>(card + "next/img_sIcon"));
}

void HomeCtrl::showStreak() {
    const int streak = UserPart::userinfo->extend_info().game_status().current_win_streak();
    const std::string strip = Ranked + "successmune/";
    constexpr int Full = 3;
    child(strip + "full").setActive(streak >= Full);
    child(strip + "nofull").setActive(streak < Full);
    // Below three wins the strip shows two stars. A streak of 1 gives the first the look of "have"
    // and the second that of "none"; from 3 on the "full" node takes their place.
    for (int star = 1; star < Full; ++star)
        copyLook(child(strip + (streak >= star ? "have" : "none")),
                 child(strip + "nofull/item" + std::to_string(star)));
}

}  // namespace HotFixProject::Controller
