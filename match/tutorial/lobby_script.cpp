#include "match/tutorial/lobby_script.h"

#include <ranges>
#include <string_view>
#include <utility>

#include "core/content/text_manage.h"
#include "match/guide/guide_part.h"
#include "ui/panels/dialog.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using HotFixProject::Manager::UIManager;
using nyFramework::ny_update;

namespace GameGuide {
namespace {

bool marked(const engine::Node& button, const char* mark) {
    const engine::Node* sign = mark ? button.parent()->find(mark) : nullptr;
    return !mark || (sign && sign->active());
}

/// A press leads somewhere: not so on the tab that is open.
bool usable(const engine::Node& node) {
    const auto* button = node.get<engine::Button>();
    const auto* tab = node.get<engine::Toggle>();
    return (button && button->interactable()) || (tab && tab->interactable() && !tab->isOn());
}

/// A list or a page may have moved it away.
bool inSight(const engine::Node& node) {
    for (const engine::Node* around = node.parent(); around; around = around->parent())
        if (around->clipArea() && !around->localRect().contains(around->toLocal(node.worldPosition()))) return false;
    return true;
}

/// The first that can be pressed.
engine::Node* buttonIn(engine::Node& node, std::string_view name, const char* mark) {
    if (!node.active()) return nullptr;
    if (node.name() == name && usable(node) && marked(node, mark) && inSight(node)) return &node;
    for (const auto& child : node.children())
        if (engine::Node* found = buttonIn(*child, name, mark)) return found;
    return nullptr;
}

/// None that the player cannot reach now.
engine::Node* buttonOf(const lobby_tap& tap) {
    if (!lobby_script::inView(tap.panel)) return nullptr;
    engine::Node& view = *UIManager::Instance().GetCtrl(tap.panel, false)->gameObject;
    const std::string_view path = tap.child;
    const std::size_t name = path.rfind('/') + 1;
    engine::Node* holder = name ? view.find(path.substr(0, name - 1)) : &view;
    engine::Node* button = holder ? buttonIn(*holder, path.substr(name), tap.mark) : nullptr;
    return button && !Dialog::covers(*button) ? button : nullptr;
}

}  // namespace

bool lobby_script::inView(const char* panel) {
    const UIManager& panels = UIManager::Instance();
    const auto ctrl = UIManager::Instance().GetCtrl(panel, false);
    return ctrl && ctrl->isOpen && ctrl->gameObject && !panels.CheckMaskCtrl1(*ctrl, {&UILayers::LayerGuide});
}

void lobby_script::OnGuide() {
    pointAtNothing();
    switch (way_.from) {
        case lobby_way::start::at_once:
            return begin();
        case lobby_way::start::with_last:
            return awaitLast();
        case lobby_way::start::in_lobby:
            return awaitLobby();
    }
}

void lobby_script::begin() {
    if (way_.begin && !arrived()) way_.begin();
    lead();
}

void lobby_script::awaitLobby() {
    ny_update::doUpdate(timers(), [this](float) {
        if (!UIManager::Instance().CheckCtrl(UILayers::Layer0)) return;
        ny_update::RemoveUpdate(timers());
        ny_update::doLater(
            timers(), [this] { begin(); }, 1);
    });
}

/// What the step before has opened is still on its way. Until it comes the player must not get lost, but if it never
/// does he is free.
void lobby_script::awaitLast() {
    constexpr float Patience = 1.5f;
    GuidePart::Ctrl->SetToucher(true);
    holds_ = true;
    ny_update::doUpdate(timers(), [this, left = Patience](float seconds) mutable {
        const bool there = arrived() || buttonOf(way_.taps.back());
        if (there || (left -= seconds) <= 0) begin();
    });
}

void lobby_script::lead() {
    ny_update::doUpdate(timers(), [this](float) { look(); });
}

void lobby_script::look() {
    if (arrived()) return finish();
    for (const lobby_tap& tap : way_.taps | std::views::reverse)
        if (engine::Node* button = buttonOf(tap)) {
            if (button != shown_.get()) pointAt(tap, *button);
            return;
        }
    if (holds_) pointAtNothing();
}

void lobby_script::pointAt(const lobby_tap& tap, engine::Node& button) {
    constexpr float TextHeight = 120;
    shown_ = button;
    holds_ = true;
    if (tap.pointed) tap.pointed();
    GuidePart::Ctrl->ShowTips(tap.bubble);
    if (tap.text) GuidePart::Ctrl->ShowTips(TextManaage::GetTextInfo(tap.text), true, TextHeight);
    GuidePart::Ctrl->CheckClick(
        button, [this, &tap] { tapped(tap); }, tap.alone);
}

void lobby_script::pointAtNothing() {
    shown_ = nullptr;
    holds_ = false;
    GuidePart::Ctrl->Reset();
    GuidePart::Ctrl->SetToucher(false);
}

void lobby_script::tapped(const lobby_tap& tap) {
    const engine::Ref<engine::Node> button = std::exchange(shown_, nullptr);
    // Where he was to touch nothing else, he is not to until what he opens has come.
    GuidePart::Ctrl->Reset();
    // Its list has just been filled anew.
    if (!button) return;
    ny_update::RemoveUpdate(timers());
    const bool last = &tap == &way_.taps.back();
    tap.then ? tap.then() : Util_Button::onClick(button->need<engine::Button>());
    if (last && !way_.waits) return finish();
    // What the button opens needs a moment to come.
    ny_update::doLater(
        timers(), [this] { lead(); }, 1);
}

void lobby_script::finish() {
    GuidePart::Ctrl->Reset();
    ny_update::RemoveUpdate(timers());
    if (way_.end) way_.end();
    guide_finish();
}

}  // namespace GameGuide
