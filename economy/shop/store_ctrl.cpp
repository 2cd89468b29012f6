/*
 * Builds the store from two lists, things for game currency and diamonds for money, which a third
 * view holds together. Changes of balance or limit only refresh the cells, while a new login,
 * time, goods list or table builds both lists anew. A click in a cell arrives at GetItemEvent,
 * which opens the box dialog or buys through StorePart, and a purchase refreshes the cells again.
 */
#include "economy/shop/store_ctrl.h"

#include "ui/panels/followed_table.h"

namespace HotFixProject::Controller {

void StoreCtrl::Init() {
    constexpr const char *Things = "ScrollView/Content/ContentProp", *Diamonds = "ScrollView/Content/ContentCion";
    StoreView = std::make_unique<ScrollView_Multi<StoreItem>>(child(Things), &child("ScrollView/item1"), false);
    GoodView = std::make_unique<ScrollView_Multi<GoodItem>>(child(Diamonds), &child("ScrollView/item"), false);
    StoreView->setView = GoodView->setView = {.paddingleft = 28,
                                              .paddingright = 31,
                                              .paddingtop = 190,
                                              .paddingbottom = 100,
                                              .spacing = {20, 40},
                                              .ConstrainCout = 3};
    StoreView->itemAction = [this](const std::string& event, const engine::Data& id) {
        GetItemEvent(event, static_cast<int>(id.integer().value_or(0)));
    };
    manageView = std::make_unique<ScrollView_Rank>(child("ScrollView/Content"));
    manageView->setView.paddingbottom = 70;
    manageView->Add(child(Things));
    manageView->Add(child(Diamonds));
    mStoreDesMenu = std::make_unique<BoxContents>(child("StoreDesMenu"));

    // A refresh is enough here: the rows on offer don't depend on balances or limits.
    for (const PartEvent e :
         {PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_STORELIMIT})
        AddPartListner(e, [this] { StoreView->ToItemEvent(StoreItem::Change); });
    for (const PartEvent e : {PartEvent::UPDATA_LOGIN, PartEvent::UPDATA_TIME})
        AddPartListner(e, [this] {
            // The boosters on offer depend on the server's day, so the rows are chosen again. The
            // counts asked for next arrive later and raise CHANGE_STORELIMIT, which refreshes the
            // new cells.
            BuildView();
            StorePart::GetStoreAmout();
        });
    // The goods for money can be listed after the panel has opened; this brings them in.
    goodsListed_ = SDK::Coffer::goodsListed.hear([this] { BuildView(); });
    BuildView();
    followTable<Config::data_04_Store>("storeupdata", &StoreCtrl::BuildView);
}

void StoreCtrl::Destroy() {
    BasePanelCtrl::Destroy();
    // Ends the hearing before the lists go, since its callback would fill them.
    goodsListed_.reset();
    StoreView.reset();
    GoodView.reset();
}

void StoreCtrl::BuildView() {
    StoreView->Clear();
    for (const StorePart::Row& row : StorePart::GetStoreData()) StoreView->Add()->Init(row);
    GoodView->Clear();
    const auto& goods = SDK::Coffer::goodsList;
    // Each cell gets the total as well, to choose its heap by its place among all goods.
    for (const SDK::Goods& offer : goods) GoodView->Add()->Init(offer, static_cast<int>(goods.size()));
    // Comes last, when both lists hold their new cells.
    manageView->SetViewMethod();
}

void StoreCtrl::GetItemEvent(const std::string& event, int id) {
    // For this event the id names the box to describe, and nothing is bought.
    if (event == StoreItem::Describe) return mStoreDesMenu->Open(id);
    const auto row = DataManager::GetConfig<Config::data_04_Store>(id);
    if (!row) return;
    // SecondPrice picks cost 1, any other event cost 0. The panel is captured because the answer
    // can come after Destroy, when StoreView is empty.
    StorePart::BuyStore(event == StoreItem::SecondPrice ? 1 : 0, row, [this, panel = gameObject](bool bought) {
        if (bought && panel) StoreView->ToItemEvent(StoreItem::Change);
    });
}

}  // namespace HotFixProject::Controller
