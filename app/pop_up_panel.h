#pragma once

#include "engine/elements/controls.h"
#include "engine/scene/node.h"

/// A small dialog with yes and cancel, which lies ready in its scene.
class PopUpPanel {
  public:
    /// Shows text `ID` and labels the yes button with text `btnID`; 0 keeps what the scene says. `bleak` takes the
    /// second background.
    PopUpPanel(engine::Node& root, int ID, int btnID, bool bleak);

    void Open() { root_->setActive(true); }
    void Close() { root_->setActive(false); }
    /// Its owner says what it does.
    engine::Ref<engine::Button> btn_yes;

  private:
    engine::Ref<engine::Node> root_;
};
