/*
 * Draws the cards of the reward window by switching on the nodes that each needs. clear switches
 * the parts off and open switches single ones on, so clear has to run between two cards or parts
 * of the earlier one would remain. The item's type in the table picks both the layout and the
 * puppet's clips. Systems and skills have a layout of their own and no entrance.
 */
#include "economy/rewards/goods_panel.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "core/content/data_manager.h"
#include "economy/owned/map_piece.h"
#include "economy/owned/reward_list.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/sprite_manager.h"

namespace {

/// The puppet behind each kind of card: how it arrives, and what goes on behind the thing.
struct Card {
    std::string_view type;
    const char *entrance, *loop;
};
// Types not listed here use otherCard: a "mapfragment" arrives with "05" and goes on with "04".
constexpr Card cards[] = {{"prop", "01", "02"}, {"propfragment", "01", "02"}}, otherCard{"", "05", "04"};

const Card& cardOf(const std::string& type) {
    const auto card = std::ranges::find(cards, type, &Card::type);
    return card == std::end(cards) ? otherCard : *card;
}

bool isFeature(const std::string& type) {
    return type == "system" || type == "skill";
}

}  // namespace

void GoodsPanel::clear() {
    // Drops a wait begun by showFeature, which could otherwise switch on the icon of a later card
    // too early.
    timers_.clear();
    for (const char* path :
         {"panel", "panel/Button", "panel/bntn_wear", "panel/good", "panel/good/award", "panel/good/prop",
          "panel/good/map", "panel/good/outher", "panel/function", "coin", "dia", "xcoin"})
        root_->at(path).setActive(false);
}

engine::Node& GoodsPanel::open(const char* path) const {
    // Switches on this node alone, so callers open its parents as well, as play does from "panel"
    // down to "award".
    engine::Node& opened = root_->at(path);
    opened.setActive(true);
    return opened;
}

void GoodsPanel::play(const char* clip, std::function<void()> finish) {
    open("panel");
    open("panel/good");
    ny_spineer(open("panel/good/award")).Play(clip, std::move(finish));
}

const char* GoodsPanel::entranceOf(const Common::RewardItem& item) {
    const std::string type = itemType(item.id());
    // Null tells nextCard to go straight to showItem.
    return isFeature(type) ? nullptr : cardOf(type).entrance;
}

void GoodsPanel::show(const Common::RewardItem& item) {
    const int id = static_cast<int>(item.id());
    const std::string type = itemType(id);
    open("panel");
    open("panel/Button");
    if (isFeature(type)) return showFeature(id);

    open("panel/good");
    // Takes over from the entrance on the same puppet.
    ny_spineer(open("panel/good/award")).Play(cardOf(type).loop, {}, true, true);
    const std::string times = "x" + std::to_string(item.count());
    if (type == "prop" || type == "propfragment") {
        showProp(id, item.count());
    } else if (type == "mapfragment") {
        open("panel/good/map");
        showMapPiece(id, picture("panel/good/map/map"), root_->at("panel/good/map/fragment"));
        write("panel/good/map/number/Text", std::to_string(item.count()));
    } else if (type == "avatarframe") {
        // Only avatar frames get the wear button; clear takes it away again before the next card.
        open("panel/bntn_wear");
        showOther(id, "", true);
    } else {
        // Only currency shows a number here, 5 of it as "x5", and its icon gets the fixed size;
        // the remaining types keep their picture's own size.
        const bool tickets = type == "currency";
        showOther(id, tickets ? times : "", tickets);
    }
}

void GoodsPanel::showProp(int id, int number) {
    open("panel/good/prop");
    write("panel/good/prop/number/Text", std::to_string(number));
    const auto piece = DataManager::GetConfig<Config::data_01_1_Propfragment>(id, false);
    // The id may be a piece or a whole prop. A piece borrows the picture of the prop that it
    // belongs to and carries the fragment mark.
    const int prop = piece ? piece->Prop : id;
    // Set either way, because clear doesn't touch this node and the last card's mark would stay.
    root_->at("panel/good/prop/fragment").setActive(piece != nullptr);
    SpriteManager::GetPropBg(prop, picture("panel/good/prop/propbg"));
    SpriteManager::GetProp(prop, picture("panel/good/prop/prop"));
}

void GoodsPanel::showOther(int id, const std::string& number, bool small) {
    open("panel/good/outher");
    write("panel/good/outher/number", number);
    engine::Image& icon = picture("panel/good/outher/icon");
    // The size is set once the picture is there, since the native size depends on it. The icon may
    // be gone by then, hence the check.
    SpriteManager::GetReword(id, icon, [icon = engine::Ref(icon), small] {
        if (!icon) return;
        constexpr float SmallSide = 200;
        if (small)
            icon->node().setSize({SmallSide, SmallSide});
        else
            icon->setNativeSize();
    });
}

void GoodsPanel::showFeature(int id) {
    open("panel/function");
    ny_spineer(open("panel/function/new2")).Play("1");
    engine::Image& icon = picture("panel/function/newicon");
    // clear leaves this node alone, so it is hidden anew each time to let the clip play first.
    icon.node().setActive(false);
    SpriteManager::GetReword(id, icon);
    constexpr float IconAfter = 1;
    // Kept in timers_, so that clear can call it off.
    nyFramework::ny_update::doLater(
        timers_, [icon = engine::Ref(icon.node())] { icon->setActive(true); }, IconAfter);
}
