#pragma once

#include <memory>

#include "match/search/prop_panel.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The player chooses the prop that he takes into his next match, and starts looking for it.
class PropCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "PropCtrl";

    void Init() override;
    void Open() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// None until the panel has loaded. The tutorial shows the player around in it.
    PropPanel* view() const { return view_.get(); }

  protected:
    void Escape() override;

  private:
    /// What waited for the lobby while the player was here.
    static void ReturnEvent();

    std::unique_ptr<PropPanel> view_;
};

}  // namespace HotFixProject::Controller
