#include "match/search/matching_ctrl.h"

#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "ui/look/ny_spineer.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {

void MatchingCtrl::Init() {
    seats_.clear();
    for (const auto& place : child("Plyer").children()) seats_.emplace_back(*place);
    slides_ = std::make_unique<MatchSlides>(control<engine::Image>("introduc/icon"));
    Util_Button::Register(control<engine::Button>("btn_cancel"), [] {
        Loger::Debug("取消匹配");
        MatchPart::ins().CancelMatch();
    });
}

void MatchingCtrl::Open() {
    BasePanelCtrl::Open();
    if (!gameObject) return;
    Loger::Debug("开始匹配！");
    ny_spineer(child("VS")).Play("01", {}, true, true);
    slides_->Open();
    seat({&UserPart::userinfo->basic_info()});
    searching(true);
    startClock();
}

void MatchingCtrl::Close() {
    BasePanelCtrl::Close();
    stopClock();
    if (slides_) slides_->Close();
}

void MatchingCtrl::Destroy() {
    stopClock();
    slides_.reset();
    BasePanelCtrl::Destroy();
}

void MatchingCtrl::OnMessage(int msgId, const engine::Data&) {
    if (msgId == ShowPlayers && gameObject) showFound();
}

// --- players ---------------------------------------------------------------------------------------------------------

void MatchingCtrl::showFound() {
    const MatchPart& match = MatchPart::ins();
    const std::vector<const Common::UserBasicInfo*> found = match.seatedPlayers();
    if (found.size() < seats_.size()) return;
    seat(found);
    stopClock();
    searching(false);
    // The server has taken the bet; the next balance that it sends says so too.
    if (match.gamePlayType == Common::GptCoin) UserPart::Coin(UserPart::Coin() - match.coinCount);
}

void MatchingCtrl::seat(const std::vector<const Common::UserBasicInfo*>& players) {
    for (std::size_t i = 0; i < seats_.size(); ++i) seats_[i].show(i < players.size() ? players[i] : nullptr);
}

void MatchingCtrl::searching(bool on) {
    child("tx_Match").setActive(on);
    child("btn_cancel").setActive(on);
}

// --- the clock -------------------------------------------------------------------------------------------------------

void MatchingCtrl::startClock() {
    time_ = 0;
    ny_update::doUpdate(*this, [this](float seconds) {
        time_ += seconds;
        control<engine::Text>("tx_Match/Text1/time").setText(std::to_string(static_cast<int>(time_)) + "S");
    });
}

void MatchingCtrl::stopClock() {
    ny_update::RemoveUpdate(*this);
}

}  // namespace HotFixProject::Controller
