/*
 * Keeps a button in step with its price and with what the player can pay. Init takes the price and
 * picks the face, then Change sets text, sign, cover and colour, and is called again whenever
 * balances change. write() replaces the text until the next Change.
 */
#include "economy/shop/price_button.h"

#include <utility>

#include "engine/elements/text.h"
#include "ui/look/copied_look.h"
#include "ui/touch/util_button.h"

PriceButton::PriceButton(engine::Node& button, const Parts& parts, std::function<void(const Price&)> buy,
                         float interval)
    : button_(button), parts_(parts) {
    const auto click = [this, buy = std::move(buy)] {
        // Reads the price at the click, so one registration serves every later Init.
        if (price_) buy(*price_);
    };
    Util_Button::Register(button.need<engine::Button>(), click, interval);
}

void PriceButton::write(const std::string& text) const {
    for (const char* sign : {"coin", "dia"}) button_->at(sign).setActive(false);
    button_->at("Text").need<engine::Text>().setText(text);
}

void PriceButton::Init(std::optional<Price> price) {
    price_ = price;
    button_->setActive(price_.has_value());
    if (!price_) return;
    copyLook(button_->at(price_->inCoins() ? parts_.gold : parts_.blue), *button_);
    Change();
}

void PriceButton::Change(bool soldOut) {
    if (!price_) return;
    // Has to come before the signs are set, since write() hides both.
    write(std::to_string(price_->amount));
    button_->at("coin").setActive(price_->inCoins());
    button_->at("dia").setActive(price_->inDiamonds());
    // A currency that is neither coins nor diamonds shows no sign and is never too dear, because
    // balance() would compare it with the coins.
    const bool known = price_->inCoins() || price_->inDiamonds();
    const bool tooDear = known && price_->balance() < price_->amount;
    button_->at(parts_.cover).setActive(tooDear || soldOut);
    button_->need<engine::Button>().setInteractable(!tooDear && !soldOut);
    constexpr engine::Color White{1, 1, 1, 1}, Red{1, 0, 0, 1};
    button_->at("Text").need<engine::Text>().setColor(tooDear ? Red : White);
}
