/*
 * Shows a short text and hides it again after ShownSeconds. Each showToast function opens the
 * panel first and then sends it the message that sets the label. Opening starts the timer, so a
 * message sent to the panel without opening it does not prolong its stay.
 */
#include "ui/panels/hint_ctrl.h"

#include <algorithm>
#include <utility>

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "core/startup/game_manager.h"
#include "ui/panels/ui_manager.h"

namespace HotFixProject::Controller {
namespace {

constexpr float ShownSeconds = 1;
constexpr int OtherFailure = 48_text;

/// What the servers' codes are called for the player.
constexpr std::pair<int, int> texts[] = {{101, 180_text}, {106, 72_text},  {116, 181_text}, {120, 180_text},
                                         {121, 153_text}, {124, 208_text}, {128, 199_text}, {130, 72_text},
                                         {138, 216_text}, {139, 204_text}, {141, 217_text}, {143, 248_text},
                                         {145, 249_text}, {201, 239_text}, {2102, 72_text}};

void show(int message, const engine::Data& data) {
    Manager::UIManager::Instance().Open<HintCtrl>();
    Manager::UIManager::Instance().OnMessage<HintCtrl>(message, data);
}

}  // namespace

void HintCtrl::Init() {
    text_ = control<engine::Text>("Text");
}

void HintCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId == Text && msg.text()) text_->setText(*msg.text());
    if (msgId == TextId && msg.integer()) text_->setText(TextManaage::GetTextInfo(static_cast<int>(*msg.integer())));
    if (msgId == Code && msg.integer()) RetCode(static_cast<int>(*msg.integer()));
}

void HintCtrl::Open() {
    BasePanelCtrl::Open();
    This_Close();
}

void HintCtrl::This_Close() {
    // The pending close has to go first. Otherwise a toast opened 0.6 seconds after another would
    // be hidden 0.4 seconds later, by the older timer.
    nyFramework::ny_update::ClearLater(*this);
    nyFramework::ny_update::doLater(
        *this, [this] { Close(); }, ShownSeconds);
}

void HintCtrl::RetCode(int code) {
    // With showToastOfCode(0) the panel is opened and closed again at once, and the label keeps
    // its old text.
    if (code == 0) return Close();
    const auto known =
        std::find_if(std::begin(texts), std::end(texts), [code](const auto& entry) { return entry.first == code; });
    const bool listed = known != std::end(texts);
    std::string text = TextManaage::GetTextInfo(listed ? known->second : OtherFailure);
    // Code 106 is in the table and shows 72_text alone. Code 107 is not, so it shows OtherFailure,
    // followed by " [107]" when TEST is set.
    if (!listed && ::Manager::GameManager::TEST) text += " [" + std::to_string(code) + "]";
    text_->setText(text);
}

void showToast(const std::string& text) {
    show(HintCtrl::Text, text);
}

void showToast(int textId) {
    show(HintCtrl::TextId, textId);
}

void showToastOfCode(int code) {
    show(HintCtrl::Code, code);
}

}  // namespace HotFixProject::Controller
