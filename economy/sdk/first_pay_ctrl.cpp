/*
 * Fills the offer of a first purchase from two sources that arrive separately. The gift comes from
 * the table, through LoadInterface and fill; the price and amount come from the phone's list,
 * through showGoods, which runs at each opening and whenever a new list is announced. The buy
 * button sends whatever goods holds when it is pressed.
 */
#include "economy/sdk/first_pay_ctrl.h"

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/followed_table.h"
#include "ui/panels/pop_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

constexpr int Present = 1027;

void fill(engine::Node& cell, int id, int count) {
    cell.at("number").need<engine::Text>().setText("x" + std::to_string(count));
    const auto item = DataManager::GetConfig<Config::data_00_All>(id);
    const bool prop = item && item->Type == "prop";
    cell.at("prop").setActive(prop);
    cell.at("outher").setActive(!prop);
    if (!prop) return SpriteManager::GetReword(id, cell.at("outher").need<engine::Image>());
    SpriteManager::GetPropBg(id, cell.at("prop/bg").need<engine::Image>());
    SpriteManager::GetProp(id, cell.at("prop/icon").need<engine::Image>());
}

}  // namespace

void FirstPayCtrl::Init() {
    Util_Button::Register(control<engine::Button>("btn_Close"), [this] { Escape(); });
    // The member is read at the press, not here, so the button may be set up before the phone has
    // listed anything; until then Buy does nothing.
    Util_Button::Register(control<engine::Button>("btn_Buy"), [this] { SDK::Coffer::Buy(goods); });
    goodsListed_ = SDK::Coffer::goodsListed.hear([this, panel = gameObject] {
        // The signal can come after the panel's object is gone, and its controls must not be
        // touched then.
        if (panel) showGoods();
    });
    LoadInterface();
    followTable<Config::data_06_Gift>("firstpay", &FirstPayCtrl::LoadInterface);
}

void FirstPayCtrl::Open() {
    ClosableCtrl::Open();
    showGoods();
}

void FirstPayCtrl::Escape() {
    PopManager::ins().ClosePop();
}

void FirstPayCtrl::showGoods() {
    if (SDK::Coffer::goodsList.empty()) return;
    // A copy, since init_goods clears the list.
    goods = SDK::Coffer::goodsList.front();
    control<engine::Text>("btn_Buy/Text").setText(goods->gPrice);
    control<engine::Text>("dia/number").setText(goods->ticket);
}

void FirstPayCtrl::LoadInterface() {
    const auto present = DataManager::GetConfig<Config::data_06_Gift>(Present);
    if (!present) return;
    const auto& cells = child("pool").children();
    // With 4 cells and 3 rewards, 3 cells are filled; an entry that is no pair leaves its own cell
    // untouched and moves no other.
    for (std::size_t i = 0; i < std::min(cells.size(), present->reward.size()); ++i)
        if (present->reward[i].size() == 2) fill(*cells[i], present->reward[i][0], present->reward[i][1]);
}

}  // namespace HotFixProject::Controller
