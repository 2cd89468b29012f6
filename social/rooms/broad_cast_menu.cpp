/*
 * Shows each gift as a line that slides in and goes after three seconds. Init stores the gift,
 * fills the line and starts the slide; names and head come through two lookups and may arrive
 * later than the rest. Lines are reused, so recycling stops the slide, forgets both lookups and
 * moves "point" back down, ready for the next Init.
 */
#include "social/rooms/broad_cast_menu.h"

#include <string>

#include "core/content/content_ids.h"
#include "core/content/filled_text.h"
#include "core/content/util_text.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"

namespace {

constexpr engine::Vec2 Below{0, -1600};
constexpr float SlideSeconds = .5f, ShownSeconds = 3;
// Two lines more than the view holds may exist at once; the seventh pushes the oldest out.
constexpr int LinesInView = 4, MostLines = LinesInView + 2;

}  // namespace

void VoiceRoom_BroadCastMenu::BroadCastItem::Awake() {
    engine::Node& point = gameObject->at("point");
    tween = std::make_shared<tweenPosition>(point, SlideSeconds);
    // Waits out of place until Init slides it to the origin.
    point.setLocalPosition(Below);
}

void VoiceRoom_BroadCastMenu::BroadCastItem::Init(const BroadCastInfo& gift) {
    info_ = gift;
    LoadInterface();
    tween->MoveTo({});
}

void VoiceRoom_BroadCastMenu::BroadCastItem::LoadInterface() {
    engine::Node& point = gameObject->at("point");
    engine::Text &name = point.at("name").need<engine::Text>(), &info = point.at("info").need<engine::Text>();
    engine::Image& head = point.at("head/icon").need<engine::Image>();
    // Clears what the previous gift left, which would otherwise stay until the new cards arrive.
    name.setText("");
    info.setText("");
    head.node().setActive(false);
    // The callback writes to elements of this line, which is why stop has to forget the lookup
    // before the line is reused or destroyed.
    sender_.card(info_.fromuid, [&name, &head](const Common::UserBasicInfo& card) {
        name.setText(card.nick_name());
        Util_Text::LimitWidth(name);
        head.node().setActive(true);
        SpriteManager::GetPalyerHead(&card, head);
    });
    receiver_.card(info_.touid, [&info](const Common::UserBasicInfo& card) {
        // His name has a line of its own.
        info.setText(filledText(212_text, "") + "\n" +
                     Util_Text::LimitWidth(info, card.nick_name(), info.node().size().x));
    });
    SpriteManager::GetGift(info_.giftid, point.at("gift").need<engine::Image>());
    // Adding nothing just writes the number that came with the gift.
    add(0);
}

// The count runs on from the gift's own number: one that came with 1 shows X1, and after add(2)
// X3.
void VoiceRoom_BroadCastMenu::BroadCastItem::add(int number) {
    info_.number += number;
    gameObject->at("point/number").need<engine::Text>().setText("X" + std::to_string(info_.number));
}

void VoiceRoom_BroadCastMenu::BroadCastItem::arrive() {
    // A slide still running would move the line away from the place set next.
    tween->Stop();
    gameObject->at("point").setLocalPosition({});
}

void VoiceRoom_BroadCastMenu::BroadCastItem::stop() {
    // There is no tween if the line is destroyed before Awake has run.
    if (tween) tween->Stop();
    sender_.forget();
    receiver_.forget();
}

void VoiceRoom_BroadCastMenu::BroadCastItem::OnRecycle() {
    BaseItem::OnRecycle();
    stop();
    gameObject->at("point").setLocalPosition(Below);
}

VoiceRoom_BroadCastMenu::VoiceRoom_BroadCastMenu(engine::Node& menu)
    : list(menu.at("list/bottom/Content"), menu.at("list/item"),
           SetView{.spacing = {}, .ShowNumber = LinesInView, .ShowState = true},
           BroadCastList::Limits{ShownSeconds, MostLines}) {}

void VoiceRoom_BroadCastMenu::LoadItem(std::int64_t fromuid, std::int64_t touid, int giftid) {
    // The number keeps its default of 1, and the same gift given twice gets two lines, as nothing
    // is merged here.
    list.Add()->Init({.fromuid = fromuid, .touid = touid, .giftid = giftid});
}
