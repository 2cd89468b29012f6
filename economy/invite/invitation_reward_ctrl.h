#pragma once

#include <memory>
#include <string>

#include "economy/invite/cash_out_menu.h"
#include "economy/invite/conversion_menu.h"
#include "engine/elements/input_field.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// The player's invitation code and link, the wool that friends have brought, and the way to cash it out. It takes a
/// Facebook account.
class InvitationRewardCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "InvitationRewardCtrl";

    void Init() override;
    void Open() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  private:
    void bindButtons();
    void InitUI();
    void showFigures();
    void showWool();
    void refreshBinding();
    void askForFacebook();
    void connectFacebook();
    void collect();
    void bindInviter();

    void write(const char* path, const std::string& text) const;
    engine::InputField& codeField() const { return control<engine::InputField>("low/update/input"); }

    std::unique_ptr<CashOutMenu> ListMenu;
    std::unique_ptr<ConversionMenu> conversionMenu_;
};

}  // namespace HotFixProject::Controller
