#pragma once

#include "engine/elements/text.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The toast: a short text above everything else, for a second.
class HintCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "HintCtrl";
    enum Message { Text = 1, TextId = 2, Code = 5 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void Open() override;
    /// Shows what a server's answer code means; 0 closes the toast.
    void RetCode(int code);
    /// Closes it a second from now.
    void This_Close();

  private:
    engine::Ref<engine::Text> text_;
};

/// Opens the toast and tells it what to say.
void showToast(const std::string& text);
void showToast(int textId);
void showToastOfCode(int code);

}  // namespace HotFixProject::Controller
