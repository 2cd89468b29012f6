/*
 * Draws one day of the sign-in list and sends its ID when the button is pressed. `show` stores the
 * row, and `InitUI` derives the whole look from the gift's state and the cell's position; the
 * Update event runs it again. A timer lives in the cell as long as it counts down to the next
 * gift.
 */
#include "lobby/daily/sign_in_item.h"

#include "core/content/number_cells.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "progress/sign_in_part.h"
#include "ui/look/copied_look.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Image;
using engine::Node;
using engine::Text;

/// Fills one of a day's two places.
void showGift(Node& place, int item, int count, int position) {
    const auto row = DataManager::GetConfig<Config::data_00_All>(item);
    // An item without a row in the table is treated like one that is not a prop.
    const bool prop = row && row->Type == "prop";
    Image& back = place.at("bg").need<Image>();
    if (prop) {
        SpriteManager::GetPropBg(item, back);
        back.node().setSize({212, 264});
    } else {
        copyLook(place.at("goodbg").at(position % 2 ? "good2" : "good1"), back.node());
        // Has to follow the copying, since the size comes from the picture just set.
        back.setNativeSize();
    }
    place.at("bg/light").setActive(prop);
    place.at("propnumber").setActive(prop);
    place.at("outhnumber").setActive(!prop);
    place.at(prop ? "propnumber/Text" : "outhnumber/Text").need<Text>().setText(std::to_string(count));
    SpriteManager::GetReword(item, place.at("icon").need<Image>());
}

}  // namespace

void SignInItem::Awake() {
    auto& button = gameObject->at("btn_get").need<engine::Button>();
    Util_Button::Register(button, [this, &button] {
        // Switched off before the event goes out, so a second press cannot send it again; `InitUI`
        // switches it on again if the gift is still open.
        button.setInteractable(false);
        // The row is read at the press, so a cell that was given another row sends that one's ID.
        SendEvent("signin", row_->ID);
    });
}

void SignInItem::show(Row row) {
    row_ = std::move(row);
    InitUI();
}

void SignInItem::ReceiveEvent(const std::string& event, const engine::Data&) {
    if (event == Update) InitUI();
}

void SignInItem::OnRecycle() {
    // A cell put away must not go on writing the time.
    countDown(false);
    BaseItem::OnRecycle();
}

void SignInItem::InitUI() {
    using Gift = SignInPart::Gift;
    const Gift gift = SignInPart::ins().giftOf(Count, row_->ID);
    // Both states are veiled, but Next keeps its button, unpressable and with the countdown on it,
    // while Locked has none.
    const bool veiled = gift == Gift::Next || gift == Gift::Locked;

    // Cell 0 has a look of its own and the rest alternate: 1 takes bg2, 2 takes bg3, 3 takes bg2
    // again.
    copyLook(gameObject->at(Count == 0 ? "bg1" : Count % 2 ? "bg2" : "bg3"), gameObject->at("bg"));
    gameObject->at("mesh1").setActive(veiled && Count == 0);
    gameObject->at("mesh").setActive(veiled && Count != 0);
    gameObject->at("signinde").setActive(gift == Gift::Taken);
    gameObject->at("btn_get").setActive(gift == Gift::Open || gift == Gift::Next);
    gameObject->at("btn_get").need<engine::Button>().setInteractable(gift == Gift::Open);
    gameObject->at("btn_get/Text_017").setActive(gift != Gift::Next);
    countDown(gift == Gift::Next);
    showGifts();
}

void SignInItem::showGifts() {
    const std::size_t count = std::min<std::size_t>(row_->award.size(), 2);
    for (std::size_t i = 0; i < 2; ++i) {
        Node& place = gameObject->at(i == 0 ? "goodview/good1" : "goodview/good2");
        place.setActive(i < count);
        if (i >= count) continue;
        // Two gifts are set half a width off to either side: a width of 200 gives x = 100 for the
        // first and -100 for the second. A single one sits at 0. Awards beyond the second are not
        // shown.
        const float half = count == 2 ? place.size().x / 2 : 0;
        place.setLocalPosition({i == 0 ? half : -half, place.localPosition().y});
        showGift(place, Config::numberIn(row_->award, i, 0), Config::numberIn(row_->award, i, 1), Count);
    }
}

void SignInItem::countDown(bool on) {
    // Cleared first, so that repeated calls leave no more than one timer running.
    timers_.clear();
    engine::Node& label = gameObject->at("btn_get/time");
    label.setActive(on);
    if (!on) return;
    const auto write = [&text = label.need<Text>()](float) {
        if (text.node().shown()) text.setText(SignInPart::untilNextGift());
    };
    // Writes at once, so the label does not show an old text until the first update.
    write(0);
    nyFramework::ny_update::doUpdate(timers_, write);
}
