/*
 * Shows a gained or lost amount over a doll. Init sets text, colour and mark, then starts the
 * swelling; when that ends, fading and rising run side by side for a second, and the end of the
 * rise calls done.
 */
#include "match_view/gifts/value_item.h"

#include <initializer_list>
#include <string>

#include "match_view/pulse.h"

namespace Game {

ValueItem::ValueItem(engine::Node& copy)
    : sceneObject(copy),
      tp(std::make_shared<tweenPosition>(copy, 1)),
      ta(std::make_shared<tweenAlpha>(copy, 1)),
      ts(std::make_shared<tweenScale>(copy, .3f)) {
    ta->From = 1;
    ta->To = 0;
    // Slow at first: it can be read while it rises.
    ta->Curve = hastening;
    ts->From = {1, 1};
    ts->To = {1.3f, 1.3f};
    ts->Curve = thereAndBack;
}

ValueItem::~ValueItem() {
    // The callback of the swelling captures this object, so the tweens must stop before it goes.
    for (tweenBase* tween : std::initializer_list<tweenBase*>{tp.get(), ta.get(), ts.get()}) tween->Stop();
}

void ValueItem::Init(const engine::Node& doll, std::int64_t value, Mark mark, std::function<void()> done) {
    constexpr float OverTheDoll = 350, Rise = 100;
    constexpr std::uint32_t Charm = 0xFFFFFF, Wealth = 0xFFFA7A, Loss = 0xFD0707;
    engine::Text& number = sceneObject->at("Text").need<engine::Text>();
    // 5 reads "+5", -3 reads "-3", and 0 stays "0" in the colour of a loss.
    number.setText((value > 0 ? "+" : "") + std::to_string(value));
    number.setColor(engine::Color::hex(value <= 0 ? Loss : mark == Mark::charm ? Charm : Wealth));
    sceneObject->at("charm").setActive(mark == Mark::charm);
    sceneObject->at("wealth").setActive(mark == Mark::wealth);
    const engine::Vec2 place = sceneObject->parent()->toLocal(doll.toWorld({0, OverTheDoll}));
    sceneObject->setLocalPosition(place);
    sceneObject->setActive(true);
    // A reused label has faded to 0 in its last run, so it must be made visible before it swells.
    ta->ResetFrom();
    ts->Play([=, this] {
        ta->Play();
        tp->MoveTo(place + engine::Vec2{0, Rise}, done);
    });
}

}  // namespace Game
