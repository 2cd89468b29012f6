#pragma once

#include "core/content/config_rows.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// The player chooses how many coins he plays for.
class PlaceBetsIconCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "PlaceBetsIconCtrl";

    void Init() override;
    void Open() override;

  private:
    /// Shows a bet, and which of its neighbours can be had.
    void choose(std::size_t bet);
    bool affordable(std::size_t bet) const;
    void confirm();

    /// The coins of each bet stand first.
    Config::Lists list_;
    std::size_t count_ = 0;
};

}  // namespace HotFixProject::Controller
