/*
 * Binds the buttons of the settings and keeps their looks in step with the stored values. A tap on
 * a switch reads the preference, writes the opposite, applies it to the sound and repaints that
 * row, so the panel holds no copy of the state. LouadUI() repaints everything from the same
 * sources and can be called again at any time after construction.
 */
#include "ui/panels/settings_panel.h"

#include "core/content/text_manage.h"
#include "core/resources/audio_manager.h"
#include "core/resources/build_info.h"
#include "core/startup/game_manager.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/files/preferences.h"
#include "ui/look/copied_look.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Button;
using engine::Preferences;
using engine::Text;

/// Each has its row and its preference under one name; the preference is 1 when it is off.
constexpr struct {
    const char* name;
    void (*apply)(bool on);
} switches[] = {{"music", Manager::AudioManager::SetMusic}, {"sound", Manager::AudioManager::SetEffect}};

bool isOn(const char* name) {
    return Preferences::integer(name) == 0;
}

}  // namespace

SettingsPanel::SettingsPanel(engine::Node& root, bool show) : gameObject(root), selectIP_(root.at("selectIPPanel")) {
    // The handler keeps a reference to its entry, which holds because the array lives for the
    // whole run.
    for (const auto& entry : switches)
        Util_Button::Register(root.at(entry.name).at("Button").need<Button>(), [this, &entry] {
            const bool on = !isOn(entry.name);
            Preferences::set(entry.name, on ? 0 : 1);
            entry.apply(on);
            showSwitch(entry.name, on);
        });
    // Goes round: with three languages, index 2 is followed by (2 + 1) % 3 = 0.
    Util_Button::Register(
        root.at("language/Button").need<Button>(),
        [this] { SetLanguage((TextManaage::CurLan + 1) % static_cast<int>(TextManaage::LanType.size())); }, 0);
    Util_Button::Register(root.at("close").need<Button>(), [node = gameObject] { node->setActive(false); });
    bindTesters();
    LouadUI(show);
}

void SettingsPanel::bindTesters() {
    Util_Button::Register(
        gameObject->at("btn_ip").need<Button>(), [this] { SelectIPEvent(); }, 0);
    engine::Node& rating = gameObject->at("btn_test");
    rating.setActive(Manager::GameManager::TEST);
    Util_Button::Register(rating.need<Button>(), [] {
        constexpr int Rate = 5;
        // Does nothing where the settings are part of a match's scene, since no open panel has
        // this name then.
        HotFixProject::Manager::UIManager::Instance().Close("SettingsCtrl");
        PopManager::ins().ShowPopNow("EvaluateCtrl", Rate);
    });
}

// The count has no time limit: nine taps just add up, the tenth sets it back to 0.
// SelectIP::Open() still refuses anyone who is not a tester.
void SettingsPanel::SelectIPEvent() {
    constexpr int Taps = 10;
    if (++number < Taps) return;
    number = 0;
    selectIP_.Open();
}

void SettingsPanel::LouadUI(bool show) {
    // Comes before the rows are painted, so that the texts written below have the last word.
    if (!show) TextManaage::SetPanelTextInfo(*gameObject);
    gameObject->at("language").setActive(show);
    for (const auto& entry : switches) showSwitch(entry.name, isOn(entry.name));
    if (show) SetLanguage(TextManaage::CurLan);
    gameObject->at("versions").need<Text>().setText("V." + AConst::Version());
}

void SettingsPanel::showSwitch(const char* row, bool on) {
    engine::Node& button = gameObject->at(row).at("Button");
    // The nodes "on" and "off" serve as patterns for both rows; the text is set after the look is
    // copied, so it is the one that stays.
    copyLook(gameObject->at(on ? "on" : "off"), button);
    button.at("Text").need<Text>().setText(on ? "ON" : "OFF");
}

void SettingsPanel::SetLanguage(int index) {
    TextManaage::SetLanguage(index);
    // Reads CurLan again instead of trusting index, so the label names the language that
    // TextManaage really holds.
    const auto& language = TextManaage::LanType.at(static_cast<std::size_t>(TextManaage::CurLan));
    gameObject->at("language/Button/Text").need<Text>().setText(language.display);
}
