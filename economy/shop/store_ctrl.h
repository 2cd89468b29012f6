#pragma once

#include <memory>

#include "economy/shop/box_contents.h"
#include "economy/shop/good_item.h"
#include "economy/shop/store_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/lists/scroll_view_rank.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's store: today's boosters, boxes, maps and heads, and below them diamonds for money.
class StoreCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "StoreCtrl";

    void Init() override;
    void Destroy() override;

  private:
    void BuildView();
    void GetItemEvent(const std::string& event, int id);

    std::unique_ptr<ScrollView_Multi<StoreItem>> StoreView;
    std::unique_ptr<ScrollView_Multi<GoodItem>> GoodView;
    std::unique_ptr<ScrollView_Rank> manageView;
    std::unique_ptr<BoxContents> mStoreDesMenu;
    engine::Hearing goodsListed_;
};

}  // namespace HotFixProject::Controller
