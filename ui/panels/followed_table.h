#pragma once

#include <string>

#include "core/content/data_manager.h"
#include "ui/panels/ui_manager.h"

/// Lets a panel fill itself anew whenever its table has been loaded again. The table remembers that for ever, the panel
/// may be gone by then.
template <class Row, class Panel>
void followTable(const std::string& key, void (Panel::*fill)()) {
    DataManager::UpdateListener<Row>(key, [fill] {
        const auto panel = HotFixProject::Manager::UIManager::Instance().GetCtrl<Panel>(false);
        if (panel && panel->gameObject) (*panel.*fill)();
    });
}
