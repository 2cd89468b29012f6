/*
 * Shows one row of the store in the wardrobe's list, with its kind, name, price and what the
 * player has of it. Init fills in everything; afterwards ReceiveEvent redraws just what an event
 * concerns. A press only sends an event with the row's ID, and the buttons change when an event
 * comes back and the state is read from AvatarStorePart. For a piece that runs out, a countdown
 * runs in timers_ until the end or until the item is recycled.
 */
#include "economy/avatar/avatar_store_item.h"

#include <array>

#include "account/timer_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/tools/number_parser.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/shop/price.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace {

constexpr int WearText = 256_text, ForeverText = 319_text;
/// The places that have a sign of their own, in the order of the signs.
constexpr std::array<const char*, 4> Signs{"head", "face", "Necklace", "Earrings"};

}  // namespace

void AvatarStoreItem::Awake() {
    const auto report = [this](engine::Node& button, const char* event) {
        // The ID is read when the button is pressed, so this one registration also serves the rows
        // that Init puts in later.
        Util_Button::Register(button.need<engine::Button>(), [this, event] { SendEvent(event, data_->ID); });
    };
    report(*gameObject, Test);
    report(gameObject->at("btn_buy"), Buy);
    report(gameObject->at("btn_put"), Put);
    report(gameObject->at("btn_off"), Off);
    TextManaage::SetTextInfo(WearText, text("btn_put/txt"));
    TextManaage::SetTextInfo(ForeverText, text("time/tx_per"));
}

void AvatarStoreItem::Init(const Row& row) {
    // Must come first, since the methods below read the row from data_.
    data_ = row;
    choose(false);
    showKind();
    showName();
    showPrice();
    engine::Image& icon = gameObject->at("icon").need<engine::Image>();
    // The picture may arrive after the item has gone, so the callback holds a reference of its own
    // and checks it.
    SpriteManager::GetStore(row->ID, icon, [icon = engine::Ref(icon)] {
        if (icon) icon->setNativeSize();
    });
    showOwned();
}

void AvatarStoreItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    if (event == CostChange) showPrice();
    if (event == Dressed) showWorn();
    if (event == Chosen) choose(data.integer() == data_->ID);
    // Without an id the event concerns whichever item receives it; with one, only the item of that
    // row.
    if (event == Updata && (data.empty() || data.integer() == data_->ID)) showOwned();
}

void AvatarStoreItem::OnRecycle() {
    // A countdown left running would report the end of a row that this item no longer shows.
    timers_.clear();
    BaseItem::OnRecycle();
}

// --- what it is ------------------------------------------------------------------------------------------------------

void AvatarStoreItem::choose(bool chosen) {
    show("bg_1", !chosen);
    show("bg_2", chosen);
}

void AvatarStoreItem::showKind() {
    const auto part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(data_->ID, false);
    const std::string type = part && !part->Type.empty() ? part->Type.front() : "";
    // The signs' nodes are numbered from 1: "Necklace" has index 2 and shows type/3. A row of
    // another type, or with no part, shows none.
    for (std::size_t i = 0; i < Signs.size(); ++i) show(("type/" + std::to_string(i + 1)).c_str(), type == Signs[i]);
}

void AvatarStoreItem::showName() {
    engine::Text& label = text("name");
    const auto item = DataManager::GetConfig<Config::data_00_All>(data_->ID);
    // A Name that reads as a number other than 0 is the id of a text. Otherwise the store row's
    // own name is used.
    if (const int id = item ? nyFramework::ny_Parser::toInt(item->Name) : 0) return TextManaage::SetTextInfo(id, label);
    label.setText(data_->name);
}

void AvatarStoreItem::showPrice() {
    const auto price = Price::at(data_->Cost, 0);
    // A balance equal to the amount is enough. Without a price the button is disabled and its
    // label stays empty.
    const bool affordable = price && price->balance() >= price->amount;
    gameObject->at("btn_buy").need<engine::Button>().setInteractable(affordable);
    show("btn_buy/no", !affordable);
    constexpr engine::Color White{1, 1, 1, 1}, Red{1, 0, 0, 1};
    engine::Text& label = text("btn_buy/Text");
    label.setText(price ? std::to_string(price->amount) : "");
    label.setColor(affordable ? White : Red);
}

// --- what the player has of it ---------------------------------------------------------------------------------------

void AvatarStoreItem::showOwned() {
    // Stops the previous countdown, as this runs again on each Updata and would otherwise add
    // another beside it.
    timers_.clear();
    showWorn();
    const auto owned = AvatarStorePart::ins().GetPartInfo(data_->ID);
    show("time", owned.has_value());
    if (!owned) return;
    const bool forever = owned->expire_unix() == AvatarStorePart::Never;
    show("time/Text", !forever);
    show("time/tx_per", forever);
    if (!forever) ny_update::doUpdate(timers_, [this, end = owned->expire_unix()](float) { countDown(end); });
}

void AvatarStoreItem::showWorn() {
    const AvatarStorePart& wardrobe = AvatarStorePart::ins();
    // One button shows at a time: buy if the piece isn't owned, even if it still counts as worn,
    // and otherwise put or off.
    const bool owned = wardrobe.GetPartInfo(data_->ID).has_value(), worn = wardrobe.isWear(data_->ID);
    show("btn_buy", !owned);
    show("btn_put", owned && !worn);
    show("btn_off", owned && worn);
}

void AvatarStoreItem::countDown(std::int64_t end) {
    const std::int64_t left = end - TimerPart::SERVICE_TIME_SECOND();
    text("time/Text").setText(timeLeft(left));
    if (left > 0) return;
    // Cleared before the event goes out, so that one countdown sends Timeout once and not on every
    // update. If the server still names the piece afterwards, showOwned starts a new countdown,
    // and the event comes again.
    timers_.clear();
    SendEvent(Timeout, data_->ID);
}

// Gives days, hours and minutes, without padding. With 86400 seconds to the day, 93784 gives 1
// day, then 7384 / 3600 = 2 hours and 184 / 60 = 3 minutes: "1d:2:3".
std::string AvatarStoreItem::timeLeft(std::int64_t seconds) {
    if (seconds <= 0) return "0d:00:00";
    constexpr std::int64_t Minute = 60, Hour = 60 * Minute;
    return std::to_string(seconds / TimerPart::DAY_SECONDS) +
           "d:" + std::to_string(seconds % TimerPart::DAY_SECONDS / Hour) + ":" +
           std::to_string(seconds % Hour / Minute);
}
