#pragma once

#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The running match's round, or whose turn it is, for a second. Its view is a part of the match's scene.
class GameRoundCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "GameRoundCtrl";

    void Init() override { Close(); }
    void PlayRound();
    void PlayTurn();
};

}  // namespace HotFixProject::Controller
