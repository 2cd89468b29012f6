/*
 * Plays two effects on copies of the players' cards. The one for a prop in use pulses a glowing
 * copy until its time is up. The one for the beginning swaps each visible card for a copy that
 * lies face down where a back is found, and records the pair in cards_; timers then run turnOver,
 * goBack and finish over that list. Its Clear can come at any moment, as it destroys the copies
 * and shows the players' own cards again.
 */
#include "match_view/props/cards.h"

#include <cmath>

#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/controls.h"
#include "match_view/player_tool.h"
#include "match_view/pulse.h"

using nyFramework::ny_update;

namespace Game {

// --- in use ----------------------------------------------------------------------------------------------------------

void effect_useProp::Clear() {
    effect_base::Clear();
    if (btn_use) btn_use->destroy();
}

void effect_useProp::play_use(const engine::Node& tool, float seconds) {
    btn_use = copyOnto(Effects, tool);
    btn_use->setSiblingIndex(0);
    // A charged tool may be copied in the middle of its swelling, so the size is set back first.
    btn_use->setScale(1);
    engine::Node& glow = btn_use->at("btn_use");
    glow.setActive(true);
    // The player's own may be off already.
    glow.need<engine::Button>().setInteractable(true);
    pulse(*btn_use, 1.3f, .5f);
    ny_update::doLater(
        *this, [this] { finish(); }, seconds);
}

// --- at the beginning ------------------------------------------------------------------------------------------------

namespace {

constexpr float MoveSeconds = .3f, HeldSeconds = 2, CardTurn = 18;
/// The backs of the cards, by the props' quality.
constexpr const char* backs[] = {"jin", "yin", "tong", "zi"};

engine::Vec2 between(engine::Vec2 from, engine::Vec2 to, float v) {
    return from + (to - from) * v;
}

}  // namespace

void effect_showProp::Clear() {
    effect_base::Clear();
    for (const Card& card : cards_) {
        if (card.copy) card.copy->destroy();
        if (card.own) card.own->setActive(true);
    }
    cards_.clear();
}

void effect_showProp::Play(const std::vector<Seat>& seats, float waitTime) {
    // Hidden tools are left out, so cards_ counts just the cards on show, and forward chooses its
    // layout by that count.
    for (const Seat& seat : seats)
        if (seat.tool->active()) layDown(seat);
    // Wraps one step as a callback that walks cards_ when its time comes, not as the list is now.
    const auto all = [this](void (effect_showProp::*act)(const Card&)) {
        return [this, act] {
            for (const Card& card : cards_) (this->*act)(card);
        };
    };
    // With a waitTime of 1 the cards turn over at 1 s, go back at 3 s and finish at 3.3 s.
    ny_update::doLater(*this, all(&effect_showProp::turnOver), waitTime);
    ny_update::doLater(*this, all(&effect_showProp::goBack), waitTime + HeldSeconds);
    ny_update::doLater(
        *this, [this] { finish(); }, waitTime + HeldSeconds + MoveSeconds);
}

void effect_showProp::layDown(const Seat& seat) {
    const engine::Ref<engine::Node> copy = copyOnto(Effects, *seat.tool);
    copy->at("btn_use").setActive(false);  // the glow of a charged prop would stay behind
    engine::Node& icon = copy->at("icon");
    // Place and scale are noted before anything moves, because goBack returns the icon to them.
    cards_.push_back({seat.tool, copy, icon, icon.localPosition(), icon.scale()});
    seat.tool->setActive(false);
    showPropCard(icon, seat.prop);

    const auto row = DataManager::GetConfig<Config::data_01_Prop>(seat.prop);
    // Qualities 1 to 4 pick backs[0] to backs[3]. With any other the card has no back and lies
    // face up from the start.
    if (!row || row->Quality < 1 || row->Quality > static_cast<int>(std::size(backs))) return;
    const engine::Ref<engine::Node> back = sceneObject->at(backs[row->Quality - 1]).clone();
    back->setName("wenhao");
    back->setParent(&icon);
    back->setScale(.35f);
    back->setTurn(CardTurn);
    back->setActive(true);
    icon.at("icon").setActive(false);
}

/// Cards of the right side are mirrored.
effect_showProp::Pose effect_showProp::forward(const Card& card) const {
    const float side = std::copysign(1.f, card.scale.x);
    // Two cards stand side by side at triple size: a mirrored one goes to x = 124 with scale -3 by
    // 3 and turn 18, the other to x = -124 with turn -18. Any other number of cards uses the
    // middle at double size.
    const bool pair = cards_.size() == 2;
    const float size = pair ? 3 : 2;
    return {pair ? engine::Vec2{-124 * side, 13} : engine::Vec2{0, -100}, {size * side, size}, -CardTurn * side};
}

void effect_showProp::turnOver(const Card& card) {
    constexpr float Edge = 2 / 3.f;  // when it is seen from the side
    card.icon->setSiblingIndex(card.copy->children().size());
    // The card is captured by value, so the tween does not lean on its element in cards_.
    ny_update::Tweener(
        *this,
        [card, to = forward(card)](float v) {
            card.icon->setLocalPosition(between(card.place, to.place, slowing(v)));
            card.icon->setTurn(to.turn * v);
            // The width shrinks to 0 at v = 2/3 and then opens to the new size: v = 1/3 gives half
            // the old width, v = 5/6 half the new. The picture is swapped at the edge, where the
            // card has no width.
            const float width = v < Edge ? card.scale.x * (1 - v / Edge) : to.scale.x * (v - Edge) / (1 - Edge);
            card.icon->setScale({width, between(card.scale, to.scale, v).y});
            if (v < Edge) return;
            card.icon->at("icon").setActive(true);
            // Looked up with find, since a card without a valid quality has no back.
            if (engine::Node* back = card.icon->find("wenhao")) back->setActive(false);
        },
        MoveSeconds);
}

void effect_showProp::goBack(const Card& card) {
    // The start is worked out anew by forward, so cards_ must still hold as many cards as at
    // turnOver, or the icon would jump.
    ny_update::Tweener(
        *this,
        [card, from = forward(card)](float v) {
            card.icon->setLocalPosition(between(from.place, card.place, v));
            card.icon->setTurn(from.turn * (1 - v));
            card.icon->setScale(between(from.scale, card.scale, v));
        },
        MoveSeconds);
}

}  // namespace Game
