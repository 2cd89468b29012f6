/*
 * Keeps a list of the enabled dialogs, which covers searches, and a key listener for each of them;
 * both are dropped when the dialog is disabled.
 */
#include "ui/panels/dialog.h"

#include <algorithm>
#include <vector>

#include "core/hub/input_manage.h"
#include "engine/scene/canvas.h"
#include "engine/scene/node.h"
#include "ui/panels/ui_manager.h"

namespace {

/// Those that are open.
std::vector<const Dialog*> dialogs;

bool isInside(const engine::Node* node, const engine::Node& dialog) {
    while (node && node != &dialog) node = node->parent();
    // The walk ends at the dialog, which counts as inside itself, or at null past the root, which
    // gives false.
    return node;
}

}  // namespace

Dialog::Dialog(bool lifted) : escape([this] { node().setActive(false); }), lifted_(lifted) {}

bool Dialog::covers(const engine::Node& node) {
    return std::ranges::any_of(dialogs, [&](const Dialog* dialog) {
        return !isInside(&node, dialog->node()) && engine::Canvas::isBelow(node, dialog->node());
    });
}

void Dialog::created() {
    if (!lifted_ || node().canvas()) return;
    const engine::Canvas* panel = engine::Canvas::of(node());
    // One above the panel's order, but at least one above Layer1. Were Layer1 at 10, a panel at 5
    // would give 11 and one at 20 would give 21.
    node().add<engine::Canvas>(std::max(panel ? panel->order() : 0, UILayers::Layer1.lLayer) + 1);
}

void Dialog::enabled() {
    dialogs.push_back(this);
    keys_ = InputManage::Add([this](int key) {
        const engine::Canvas* own = engine::Canvas::of(node());
        if (own && HotFixProject::Manager::UIManager::Instance().keysEndAbove(own->order())) return;
        if (key == InputManage::Escape || returnToo) escape();
    });
}

void Dialog::disabled() {
    std::erase(dialogs, this);
    keys_.reset();
    // Its panel may have been closed, and is to come back without it.
    if (node().alive()) node().setActive(false);
}
