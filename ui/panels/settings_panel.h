#pragma once

#include "engine/scene/node.h"
#include "ui/panels/select_ip.h"

/// The switches for music and effects and the choice of the language. The lobby shows it as a panel, a match as a part
/// of its scene and without the language. Testers find a way to another server in it.
class SettingsPanel {
  public:
    SettingsPanel(engine::Node& root, bool show);

    /// Shows how everything stands; `show` tells whether the language can be chosen.
    void LouadUI(bool show);

  private:
    void bindTesters();
    /// The tenth tap opens the choice of a server.
    void SelectIPEvent();
    void showSwitch(const char* row, bool on);
    void SetLanguage(int index);

    engine::Ref<engine::Node> gameObject;
    SceneLogin::SelectIP selectIP_;
    int number = 0;
};
