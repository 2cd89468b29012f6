/*
 * Gives one tab of the lobby its look, its sound and the word to its list that it was chosen. A
 * press and a Choose event both lead to the "signin" event with the tab's index, from which the
 * frame opens the screen.
 */
#include "lobby/frame/lobby_tab.h"

#include <array>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "ui/panels/ui_manager.h"

namespace {

struct Tab {
    const char *screen, *animation;
};
// The order has to match LobbyTab::Index, since Count picks the row.
constexpr std::array<Tab, 5> tabs{{
    {"StoreCtrl", "A"},
    {"SegmentCtrl", "D"},
    {"HomeCtrl", "C"},
    {"SocialCtrl", "G"},
    {"VoiceChatCtrl", "B"},
}};
constexpr int TabSound = 3_sound;

const Tab& tabAt(int index) {
    return tabs.at(static_cast<std::size_t>(index));
}

}  // namespace

const char* LobbyTab::screenOf(int index) {
    return tabAt(index).screen;
}

void LobbyTab::Awake() {
    toggle_ = gameObject->need<engine::Toggle>();
    icon_ = std::make_unique<ny_spineer>(gameObject->at("anmition"));
    toggle_->changed.add([this](bool on) { changed(on); });
}

void LobbyTab::changed(bool on) {
    gameObject->at("Text").setActive(on);
    play(on);
    if (!on) return;
    DataManager::PlaySound(TabSound);
    SendEvent("signin", Count);
}

void LobbyTab::play(bool on) {
    icon_->Play(std::string(tabAt(Count).animation) + (on ? "02" : "01"), {}, false);
}

void LobbyTab::ReceiveEvent(const std::string& event, const engine::Data& data) {
    if (event != Choose || data.integer() != Count) return;
    // Switching the toggle on fires changed, which plays the icon and sends the event, so nothing
    // more is done here.
    if (!toggle_->isOn()) return toggle_->setIsOn(true);
    // On from the start: nothing changes, but its screen has to come.
    play(true);
    SendEvent("signin", Count);
}
