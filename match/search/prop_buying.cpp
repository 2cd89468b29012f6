/*
 * Sells packs of one prop through three price buttons. Open fills the dialog and spreads the
 * prices over the buttons; a press sends the prop and the currency to PropPart, and Change tells
 * the buttons of a new balance.
 */
#include "match/search/prop_buying.h"

#include <string>

#include "core/content/data_manager.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

PropBuying::PropBuying(engine::Node& dialog)
    : dialog_(dialog), buttons_{priceButton("bg/buy0"), priceButton("bg/buy1"), priceButton("bg/buy2")} {
    Util_Button::Register(dialog.at("bg/close").need<engine::Button>(), [this] { dialog_->setActive(false); });
}

PriceButton PropBuying::priceButton(const char* path) {
    constexpr float Interval = 1;
    // prop_ is read at the press, so the same buttons serve whichever prop was opened last.
    const auto buy = [this](const Price& price) { PropPart::ins().BuyProp(prop_, price.currency); };
    return {dialog_->at(path), {.cover = "bg_no", .gold = "bg_coin", .blue = "bg_dia"}, buy, Interval};
}

void PropBuying::Open(int prop) {
    const auto row = DataManager::GetConfig<Config::data_01_Prop>(prop);
    if (!row) return;
    prop_ = prop;
    dialog_->setActive(true);
    dialog_->at("bg/iconbg/number/Text").need<engine::Text>().setText(std::to_string(row->number));
    SpriteManager::GetPropBg(prop, dialog_->at("bg/iconbg").need<engine::Image>());
    SpriteManager::GetProp(prop, dialog_->at("bg/iconbg/icon").need<engine::Image>());

    const auto first = Price::at(row->Cost, 0), second = Price::at(row->Cost, 1);
    // A single price goes to the middle button alone; two prices go to the outer ones, and the
    // middle one gets none.
    buttons_[0].Init(second ? std::nullopt : first);
    buttons_[1].Init(second ? first : std::nullopt);
    buttons_[2].Init(second);
}

void PropBuying::Change() {
    for (PriceButton& button : buttons_) button.Change();
}
