#include "lobby/frame/home_ctrl.h"

#include <string>

#include "account/login_part.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::Text;
using Manager::UIManager;

const std::string Pages = "ScrollView/Viewport/Content/", Ranked = Pages + "item1/Mune/";

/// The ways into a match, each with the letter of its puppet's animations.
struct Way {
    std::string button;
    const char* letter;
    Common::GamePlayType type;
    int players;
};
const Way ways[] = {{Ranked + "btn_1v1", "A", Common::GptIntegral, 2},
                    {Ranked + "btn_multiplayer", "B", Common::GptIntegral, 4},
                    {Pages + "item2/Mune/btn_1v1", "A", Common::GptCoin, 2}};

/// What the day has to offer; shown as soon as the client has its panel.
constexpr struct {
    const char *button, *panel;
} activities[] = {
    {"act_qiandao", "SignInCtrl"},           {"act_zuanpan", "DailySpinCtrl"}, {"act_Ranking", "RankingListCtrl"},
    {"act_wool", "InvitationRewardCtrl"},    {"act_Store", "AvatarStoreCtrl"}, {"act_FirstPay", "FirstPayCtrl"},
    {"act_Facebook", "BindingFacebookCtrl"},
};

}  // namespace

void HomeCtrl::Init() {
    pages_ = std::make_unique<HomePages>(*gameObject);
    bindButtons();
    AddPartListner(PartEvent::CHANGE_EXP, [this] { Grad(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] {
        Grad();
        showStreak();
        offerBinding(LoginPart::ins().loginType != Sso::LmtFacebook);
    });
    Grad();
    showStreak();
    // A Google account may be tied to Facebook as well, but its player is not greeted with that.
    offerBinding(LoginPart::ins().loginType == Sso::LmtGuest);
}

void HomeCtrl::Open() {
    BasePanelCtrl::Open();
    if (pages_) pages_->ResetPage();
}

void HomeCtrl::Destroy() {
    pages_.reset();
    BasePanelCtrl::Destroy();
}

void HomeCtrl::bindButtons() {
    for (const auto& activity : activities) {
        engine::Node& button = child(std::string("ActivityMune/") + activity.button);
        button.setActive(UIManager::Instance().isRegistered(activity.panel));
        Util_Button::Register(button.need<Button>(), [panel = activity.panel] { UIManager::Instance().Open(panel); });
    }
    for (const Way& way : ways)
        Util_Button::Register(control<Button>(way.button), [this, &way] {
            HomePages::playThenWait(child(way.button + "/anmition"), way.letter, "03");
            EventpCount(way.type, way.players);
        });
}

void HomeCtrl::EventpCount(Common::GamePlayType type, int pCount) {
    MatchPart& match = MatchPart::ins();
    match.pCount = pCount;
    match.gamePlayType = type;
    Loger::Debug("===============type:" + Common::GamePlayType_Name(type) +
                 "=============pcount:" + std::to_string(pCount));
    if (type != Common::GptCoin) return match.MatchSegment();
    match.preLoadPanel();
    UIManager::Instance().Open<PlaceBetsIconCtrl>();
}

void HomeCtrl::offerBinding(bool offered) {
    child("ActivityMune/act_Facebook").setActive(offered && UIManager::Instance().isRegistered("BindingFacebookCtrl"));
}

// --- the player's progress -------------------------------------------------------------------------------------------

void HomeCtrl::Grad() {
    const int exp = UserPart::EXP();
    const DataManager::GradeInfo tiers(exp);
    if (!tiers.nowdata) return;
    const int from = tiers.nowdata->Exp, to = tiers.nextdata->Exp;
    const std::string card = Ranked + "segment/";
    const auto write = [&](const char* label, const std::string& text) { control<Text>(card + label).setText(text); };
    write("last/tx_segment", std::to_string(from));
    write("next/tx_segment", std::to_string(to));
    write("current/tx_segment", std::to_string(exp) + "/" + std::to_string(to));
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
    for (int star = 1; star < Full; ++star)
        control<Image>(strip + "nofull/item" + std::to_string(star))
            .setSprite(control<Image>(strip + (streak >= star ? "have" : "none")).sprite());
}

}  // namespace HotFixProject::Controller
