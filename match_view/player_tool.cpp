/*
 * Paints prop cards and runs the button of a player's prop. init_tool paints the card and passes
 * on to set_point, which weighs energy against cost and decides whether the button shows; UseProp
 * ends that state. They share canUse: the looping tween is started once in the constructor, and
 * swell reads the flag at each step, so the tween need not be stopped or restarted.
 */
#include "match_view/player_tool.h"

#include <string>

#include "board/session/game_part.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "match_view/pulse.h"
#include "ui/look/sprite_manager.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr float CardTurn = 18, Swollen = .1f, GoneAfter = .5f;
constexpr engine::Vec2 CardSize{72, 90}, PictureSize{56, 56};

// Reuses the child of that name if there is one, so painting a holder again changes its two images
// and does not stack new ones.
engine::Image& cardPart(engine::Node& holder, const char* name, engine::Vec2 size) {
    if (engine::Node* old = holder.find(name)) return old->need<engine::Image>();
    const engine::Ref<engine::Node> part = engine::Node::make(name);
    part->setParent(&holder);
    part->setSize(size);
    part->setTurn(CardTurn);
    return part->add<engine::Image>();
}

}  // namespace

void showPropCard(engine::Node& holder, int prop) {
    SpriteManager::GetPropBg(prop, cardPart(holder, "bg", CardSize));
    SpriteManager::GetProp(prop, cardPart(holder, "icon", PictureSize));
}

player_tool::player_tool(engine::Node& root) : sceneObject(root), btn_tool(root.at("btn_use").need<engine::Button>()) {
    btn_tool->node().setActive(false);
    if (const auto swelling = ny_update::Tweener(
            swelling_, [this](float v) { swell(v); }, 1)) {
        swelling->SetCuve(thereAndBack);
        swelling->Play(nyFramework::ny_tweenType::LOOP);
    }
}

void player_tool::swell(float v) const {
    if (canUse && sceneObject) sceneObject->setScale(GamePart::own_turn() ? 1 + Swollen * v : 1);
}

void player_tool::init_tool(const player& info) {
    // Calls off a hiding that UseProp may have left waiting, which would otherwise switch off the
    // button of the new prop.
    going_.clear();
    btn_tool->node().setActive(false);
    showPropCard(sceneObject->at("icon"), info.props().props_kind());
    set_point(info);
}

void player_tool::set_point(const player& info) {
    const std::optional<int> cost = GamePart::link().prop_cost(info.props().props_kind());
    sceneObject->setActive(cost && *cost > 0);
    if (!sceneObject->active()) return;
    const int energy = info.props().energy_points();
    sceneObject->at("tx_value").need<engine::Text>().setText(std::to_string(energy) + "/" + std::to_string(*cost));
    // The cost is above 0 here, because a missing or zero cost has hidden the card and returned.
    // Energy 3 at cost 4 fills .75.
    sceneObject->at("fill").need<engine::Image>().setFillAmount(static_cast<float>(energy) / static_cast<float>(*cost));

    canUse = energy >= *cost && info.usr_basic_info().uid() == GamePart::link().Uid();
    // With canUse off, swell no longer touches the scale, so without this the card would stay at
    // the size of its last step.
    if (!canUse) return sceneObject->setScale(1);
    going_.clear();
    btn_tool->node().setActive(true);
    btn_tool->setInteractable(true);
}

void player_tool::UseProp() {
    canUse = false;
    sceneObject->setScale(1);
    btn_tool->setInteractable(false);
    ny_update::doLater(
        going_, [button = btn_tool] { button->node().setActive(false); }, GoneAfter);
}

}  // namespace Game
