/*
 * Makes effects on first demand and uses them again afterwards. An effect moves between the live
 * list and the idle queue of its type: it is taken from the front of the queue, and recycling
 * stops it and puts it at the back. One vector owns them all, while the lists and queues hold
 * plain pointers.
 */
#include "match_view/effect_pool.h"

#include <utility>

#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace Game {

void effect_base::Clear() {
    timers_.clear();
    // Its objects may stay for a while, and their animations with them.
    if (skeleton) skeleton->clear();
}

void effect_base::settle(engine::Node* copy, Layer on) {
    sceneObject = copy;
    copy->setParent(&layer(on));
    copy->setLocalPosition({});
}

void effect_base::settleSpine(engine::Node* copy, Layer on) {
    settle(copy, on);
    engine::Node& spine = copy->at("spine");
    skeleton = std::make_unique<ny_spineer>(spine);
    spine.setActive(false);
}

engine::Ref<engine::Node> effect_base::copyOnto(Layer on, const engine::Node& shown) const {
    const engine::Ref<engine::Node> copy = shown.clone();
    copy->setParent(&layer(on));
    // Set after the parent, since the layer may lie elsewhere than the original's parent.
    copy->setWorldPosition(shown.worldPosition());
    return copy;
}

void effect_base::finish() {
    pool_->Recycle(*this);
}

game_effect::game_effect(engine::Node& root) : effects_go(root) {
    const engine::Node& canvas = *root.parent();
    // In the order of the Layer enum, whose values index this array. The root must have a parent.
    layers_ = {canvas.at("game/view/_eLayer0"), canvas.at("_eLayer1"), canvas.at("_eLayer2"), canvas.at("_eLayer3")};
}

game_effect::~game_effect() {
    for (const auto& effect : all_) effect->Clear();
}

effect_base* game_effect::reuse(std::type_index type) {
    std::deque<effect_base*>& idle = efPool[type];
    if (idle.empty()) return nullptr;
    effect_base* effect = idle.front();
    idle.pop_front();
    effect->live_ = true;
    effect->SetActive(true);
    efList[type].push_back(effect);
    return effect;
}

effect_base& game_effect::adopt(std::unique_ptr<effect_base> made, std::type_index type) {
    effect_base& effect = *made;
    all_.push_back(std::move(made));
    // Set before Init, because settle already needs the layers there.
    effect.pool_ = this;
    effect.type_ = type;
    effect.layers_ = layers_;
    effect.live_ = true;
    // An effect with an empty name gets a null copy, which its Init must accept.
    const engine::Ref<engine::Node> copy = *effect.name() ? effects_go->at(effect.name()).clone() : nullptr;
    effect.Init(copy.get());
    effect.SetActive(true);
    efList[type].push_back(&effect);
    return effect;
}

void game_effect::Recycle(effect_base& effect) {
    // An effect may end twice, by its time and by its animation; it waits only once.
    if (!std::exchange(effect.live_, false)) return;
    effect.SetActive(false);
    effect.Clear();
    std::erase(efList[effect.type_], &effect);
    efPool[effect.type_].push_back(&effect);
}

void game_effect::clear(std::type_index type) {
    // Recycle erases from the live list, so the loop runs over a copy.
    const std::vector<effect_base*> live = efList[type];
    for (effect_base* effect : live) Recycle(*effect);
}

void game_effect::ClearAllEffect() {
    const auto lists = efList;
    for (const auto& [type, live] : lists) clear(type);
}

}  // namespace Game
