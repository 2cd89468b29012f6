#pragma once

#include <string>

#include "core/hub/frame_hub.h"
#include "economy/owned/back_pack_panel.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"

/// The bar at the lower edge of a voice room: there the player writes, and asks the others for a piece of a prop, which
/// he chooses in his backpack.
class VoiceRoom_InputMenu {
  public:
    VoiceRoom_InputMenu(engine::Node& bar, engine::Node& backpack);

    /// With nothing written yet. It stays above the keyboard, and counts down to the next request.
    void Open();
    void Close();
    /// His pieces have changed.
    void LoadPropFrame() { mBackPackPanel.LoadPropFrame(); }
    void CloseBackEvent() { showBackpack(false); }

  private:
    void InputChange(const std::string& info);
    void SendInfo(const std::string& data);
    void DemanEvent();
    void showBackpack(bool open);
    void FitexScreen();
    void GetPropCountDown();

    engine::Ref<engine::Node> bar_, pack_;
    engine::Ref<engine::InputField> input;
    engine::Ref<engine::Button> btn_send, btn_deman;
    BackPackPanel mBackPackPanel;
    /// Of the bar, as long as no keyboard covers it.
    engine::Vec2 size_;
    bool Keybiardopen = false;
    nyFramework::Timers timers_;
};
