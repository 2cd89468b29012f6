/*
 * Draws one gift of the sheet with its icon and price, and reports its id when the icon is
 * pressed. Init stores the price, and ManageButotn compares it with the player's balance, then and
 * again at each "updata" event.
 */
#include "match_view/gifts/gift_button.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace Game {

void GiftbtnItem::Awake() {
    Util_Button::Register(gameObject->at("icon").need<engine::Button>(), [this] { SendEvent("info", id_); });
}

void GiftbtnItem::Init(const Config::data_14_gamegift& gift) {
    id_ = gift.ID;
    cost_ = gift.Cost;
    SpriteManager::GetGift(id_, gameObject->at("icon").need<engine::Image>());
    ManageButotn();
}

void GiftbtnItem::ReceiveEvent(const std::string& event, const engine::Data&) {
    if (event == "updata") ManageButotn();
}

void GiftbtnItem::ManageButotn() {
    constexpr int Coins = 1_item, Diamonds = 5_item;
    constexpr std::uint32_t Payable = 0xFFFFFF, TooDear = 0xFF0000;
    // A price is a pair of currency and amount. Anything else shows no number and cannot be
    // chosen.
    const bool priced = cost_.size() == 2 && (cost_[0] == Coins || cost_[0] == Diamonds);
    const bool inCoins = priced && cost_[0] == Coins;
    // With a cost of {5, 20} and 15 diamonds, the diamond mark is shown, the 20 is red and the
    // icon cannot be pressed.
    const bool payable = priced && (inCoins ? UserPart::Coin() : UserPart::Diamond()) >= cost_[1];
    gameObject->at("btn_Buy/coin").setActive(inCoins);
    gameObject->at("btn_Buy/dia").setActive(priced && !inCoins);
    engine::Text& number = gameObject->at("btn_Buy/Text").need<engine::Text>();
    number.setText(priced ? std::to_string(cost_[1]) : "");
    number.setColor(engine::Color::hex(payable ? Payable : TooDear));
    gameObject->at("icon").need<engine::Button>().setInteractable(payable);
}

}  // namespace Game
