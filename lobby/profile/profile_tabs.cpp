/*
 * Ties toggles to pages, so that switching a toggle shows or hides its mark and its page together.
 */
#include "lobby/profile/profile_tabs.h"

#include "engine/elements/controls.h"

ProfileTabs::ProfileTabs(engine::Node& menu, std::vector<Tab> tabs, const char* mark) : menu_(menu) {
    for (const Tab& tab : tabs) {
        auto& toggle = menu.at(tab.name).need<engine::Toggle>();
        const engine::Ref<engine::Node> sign = menu.at(tab.name).at("Image").at(mark);
        const auto show = [sign, page = tab.page](bool on) {
            sign->setActive(on);
            page->setActive(on);
        };
        toggle.changed.add(show);
        // Called once by hand, since the toggle reports later changes but the page must match its
        // state from the start.
        show(toggle.isOn());
    }
}

void ProfileTabs::choose(const std::string& name) {
    menu_->at(name).need<engine::Toggle>().setIsOn(true);
}
