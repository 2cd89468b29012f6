#pragma once

#include <memory>

#include "net/rpc/one_call.h"
#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// Diamonds become coins, in two amounts.
class ExchangeCoinCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "ExchangeCoinCtrl";

    void Init() override;
    void Destroy() override;

  private:
    /// One offer. Reports the diamonds that it takes.
    class CoinItem final : public BaseItem {
      public:
        void Awake() override;
        void Init(int diamonds);
        /// The player has more or fewer diamonds.
        void ReceiveEvent(const std::string& event, const engine::Data& data) override;

      private:
        int Data = 0;
    };

    void InitList();
    void showAdvertButton();
    void exchange(int diamonds);
    void letCoinsFall();

    std::unique_ptr<ScrollView_Multi<CoinItem>> list;
    OneCall exchange_;
};

}  // namespace HotFixProject::Controller
