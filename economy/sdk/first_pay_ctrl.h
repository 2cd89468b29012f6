#pragma once

#include <optional>

#include "economy/sdk/coffer.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// Offers the first purchase, with what the server adds to it.
class FirstPayCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "FirstPayCtrl";

    void Init() override;
    void Open() override;

  protected:
    void Escape() override;

  private:
    void LoadInterface();
    /// The first that the phone sells, if it has told.
    void showGoods();

    std::optional<SDK::Goods> goods;
    engine::Hearing goodsListed_;
};

}  // namespace HotFixProject::Controller
