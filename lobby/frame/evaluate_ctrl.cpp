/*
 * Runs the panel where the player gives the game one to five stars. A press on a star goes to
 * light, which keeps the number in stars_ and sets the submit button to match. ClickSubmitEvent
 * then either opens the store page and closes, or thanks the player and leaves the panel open.
 * Open puts back what an earlier submit has hidden or locked.
 */
#include "lobby/frame/evaluate_ctrl.h"

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/hub/native_bridge.h"
#include "core/settings/settings.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "engine/files/preferences.h"
#include "ui/panels/pop_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Text;

constexpr int AllStars = 5;
constexpr int Question = 251_text, Send = 252_text, Rate = 253_text, Thanks = 255_text;

}  // namespace

void EvaluateCtrl::Init() {
    // Stars are numbered by their order under the node, from 1, and each handler keeps its own
    // copy of its number.
    int star = 0;
    for (const auto& each : child("bg/Stars").children())
        Util_Button::Register(each->need<Button>(), [this, number = ++star] { light(number); });
    Util_Button::Register(control<Button>("bg/later"), [this] { CloseUI(); });
    Util_Button::Register(control<Button>("bg/btn_close"), [this] { CloseUI(); });
    Util_Button::Register(control<Button>("bg/btn_submit"), [this] { ClickSubmitEvent(); });
}

void EvaluateCtrl::Open() {
    BasePanelCtrl::Open();
    for (const char* part : {"bg/btn_submit", "bg/later"}) child(part).setActive(true);
    child("bg/btn_close").setActive(false);
    TextManaage::SetTextInfo(Question, control<Text>("bg/txt"));
    light(0);
    setTappable(true);
}

void EvaluateCtrl::light(int stars) {
    stars_ = stars;
    int number = 0;
    for (const auto& star : child("bg/Stars").children()) star->at("show").setActive(++number <= stars);
    child("bg/btn_submit/none").setActive(stars == 0);
    control<Button>("bg/btn_submit").setInteractable(stars > 0);
    // With no star or all five the button reads Rate, with one to four Send. Three stars, for
    // example, light the first three, hide "none" and make the button tappable with Send on it.
    const bool rates = stars == 0 || stars == AllStars;
    TextManaage::SetTextInfo(rates ? Rate : Send, control<Text>("bg/btn_submit/txt"));
}

void EvaluateCtrl::setTappable(bool tappable) {
    for (const auto& star : child("bg/Stars").children()) star->need<Button>().setInteractable(tappable);
}

void EvaluateCtrl::ClickSubmitEvent() {
    // Locks the stars first, so that the number can't change once it is submitted.
    setTappable(false);
    if (stars_ == AllStars) {
        nyFramework::nyNative::SendToNative("openurl", Settings::current().storePage);
        return CloseUI();
    }
    for (const char* part : {"bg/btn_submit", "bg/later"}) child(part).setActive(false);
    child("bg/btn_close").setActive(true);
    TextManaage::SetTextInfo(Thanks, control<Text>("bg/txt"));
}

// The later button, the close button and a submit with five stars all end here, so each of them
// leaves the mark in the preferences.
void EvaluateCtrl::CloseUI() {
    PopManager::ins().ClosePop();
    engine::Preferences::set("evaluatepanel", 1);
}

}  // namespace HotFixProject::Controller
