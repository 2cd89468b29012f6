/*
 * Shows one row of the store with up to two price tags, or a film button in place of the second.
 * Init dresses the cell for its row and may run again for another; refresh() then follows balances
 * and limits. Clicks send the row's id with an event that tells which price was chosen, and the
 * purchase is made elsewhere. A limited row that is sold out shows the time left instead of its
 * prices.
 */
#include "economy/shop/store_item.h"

#include <cstdio>

#include "account/timer_part.h"
#include "economy/owned/reward_list.h"
#include "economy/sdk/ads_manager.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using engine::Image;

void StoreItem::Awake() {
    constexpr PriceButton::Parts parts{.cover = "no", .gold = "coinbg", .blue = "diabg"};
    const auto tag = [&](const char* path, const char* event) {
        // The tag's own price is left out: the event names the option, and the buyer reads the
        // cost from the row.
        return std::make_unique<PriceButton>(gameObject->at(path), parts,
                                             [this, event](const Price&) { SendEvent(event, data_->ID); });
    };
    prices_ = {tag("btn_Buy", FirstPrice), tag("btn_Buy1", SecondPrice)};
    Util_Button::Register(gameObject->at("des").need<engine::Button>(), [this] { SendEvent(Describe, data_->ID); });
}

void StoreItem::Init(const StorePart::Row& row) {
    data_ = row;
    // The first goods entry is item and amount: {102, 3} shows "x3". Without such a pair the cell
    // shows "x1" and is dressed as no special type.
    const bool filled = !row->goods.empty() && row->goods.front().size() == 2;
    gameObject->at("number").need<engine::Text>().setText("x" + std::to_string(filled ? row->goods.front()[1] : 1));
    dress(filled ? itemType(row->goods.front()[0]) : "");
    Image& icon = gameObject->at("icon").need<Image>();
    // The callback may run after the cell has gone, so it holds a reference that it can check.
    SpriteManager::GetStore(row->ID, icon, [icon = engine::Ref(icon)] {
        if (icon) icon->setNativeSize();
    });
    // A row with one cost has no price for option 1, which hides the second tag.
    for (std::size_t option = 0; option < prices_.size(); ++option) prices_[option]->Init(Price::at(row->Cost, option));
    // Must follow the loop above, which would bring back the tag that the film button replaces.
    showAdvertButton();
    refresh();
}

void StoreItem::showAdvertButton() {
    // The cell may have shown another row before.
    if (advert_) advert_->destroy();
    // 0 means that the row has no film.
    const int film = StorePart::GetAds(data_->ID);
    if (film == 0) return;
    constexpr int Look = 2;
    constexpr float Width = 288, Scale = .55f;
    const engine::Node& place = prices_[1]->node();
    prices_[1]->Init(std::nullopt);
    advert_ = AdsManager::ins().CreateAds(film, Look, Width);
    advert_->setParent(gameObject.get());
    advert_->setLocalPosition(place.localPosition());
    advert_->setScale(Scale);
}

void StoreItem::dress(const std::string& type) {
    const bool booster = type == "prop", head = type == "gamedoll";
    gameObject->at("number").setActive(!head);
    gameObject->at("propbg").setActive(booster);
    gameObject->at("headkuang").setActive(head);
    gameObject->at("des").setActive(!booster && !head);
    engine::Node& icon = gameObject->at("icon");
    icon.setScale(booster ? .42f : .8f);
    icon.setTurn(booster ? -15 : 0);
    if (booster) SpriteManager::GetPropBg(data_->ID, gameObject->at("propbg").need<Image>());
}

void StoreItem::ReceiveEvent(const std::string& event, const engine::Data&) {
    if (event == Change) refresh();
}

void StoreItem::refresh() {
    const bool soldOut = StorePart::isSoldOut(*data_);
    for (const auto& price : prices_) price->Change(soldOut);
    // refresh() runs again with each change; without this, every run would add one more timer, and
    // a row on sale again would go on counting.
    timers_.clear();
    // A doll that is owned counts as sold out even without a limit. It has no time to wait for, so
    // it keeps its price under the cover.
    if (!soldOut || data_->Limit <= 0) return;
    // Fills in the time at once, as the timer would first do so a second later. It comes after
    // Change(), which writes the price.
    countDown();
    nyFramework::ny_update::doInterval(
        timers_,
        [this](int) {
            if (gameObject->shown()) countDown();
        },
        1);
}

void StoreItem::countDown() {
    // Hours and minutes, with the second taken off so that a full minute counts as begun: 3600
    // seconds give 59 and "00:59", 3601 give 60 and "01:00".
    const std::int64_t minutes = (TimerPart::NextSeconds() - 1) / 60;
    char left[16];
    std::snprintf(left, sizeof left, "%02d:%02d", static_cast<int>(minutes / 60), static_cast<int>(minutes % 60));
    for (const auto& price : prices_) price->write(left);
}
