/*
 * Steps through the configured bets and leaves the confirmed one in MatchPart before the prop
 * panel opens. A new bet goes through choose, which keeps count_, the number and both arrows in
 * step, while affordable compares a bet with the current balance for the arrows, the button and
 * the confirmation alike.
 */
#include "match/search/place_bets_icon_ctrl.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/number_cells.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "match/search/prop_ctrl.h"
#include "ui/look/copied_look.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

using engine::Button;
using engine::Image;

void PlaceBetsIconCtrl::Init() {
    constexpr int Bets = 10003_define;
    if (const auto row = DataManager::GetConfig<Config::data_00_define>(Bets))
        list_ = DataManager::arrylist(row->Value);
    Util_Button::Register(control<Button>("Bg/btn_Close"), [this] { Close(); });
    Util_Button::Register(control<Button>("Bg/btn_confirm"), [this] { confirm(); });
    Util_Button::Register(
        control<Button>("Bg/btn_add"), [this] { choose(count_ + 1); }, 0);
    Util_Button::Register(
        control<Button>("Bg/btn_subtract"), [this] { choose(count_ - 1); }, 0);
}

void PlaceBetsIconCtrl::Open() {
    ClosableCtrl::Open();
    if (!gameObject) return;
    choose(0);
    const bool enough = affordable(0);
    Button& button = control<Button>("Bg/btn_confirm");
    // The confirm button takes over the look of one of its two children, on or off.
    button.setInteractable(enough);
    copyLook(child(enough ? "Bg/btn_confirm/on" : "Bg/btn_confirm/off"), button.node());
}

bool PlaceBetsIconCtrl::affordable(std::size_t bet) const {
    return bet < list_.size() && UserPart::Coin() >= Config::numberIn(list_[bet], 0);
}

void PlaceBetsIconCtrl::choose(std::size_t bet) {
    // This also stops a step below the first bet: 0 - 1 wraps round to the largest size_t.
    if (bet >= list_.size()) return;
    count_ = bet;
    control<engine::Text>("Bg/number/Text").setText(std::to_string(Config::numberIn(list_[bet], 0)));
    // With bets of 100, 200 and 500 and a balance of 300, the way up ends at 200.
    Util_Button::ActiveButton(control<Button>("Bg/btn_add"), affordable(0) && affordable(bet + 1));
    Util_Button::ActiveButton(control<Button>("Bg/btn_subtract"), bet > 0);
}

void PlaceBetsIconCtrl::confirm() {
    // Asked again, as the balance may have changed since the bet was shown.
    if (!affordable(count_)) return;
    MatchPart::ins().coinCount = Config::numberIn(list_[count_], 0);
    Close();
    Manager::UIManager::Instance().Open<PropCtrl>();
}

}  // namespace HotFixProject::Controller
