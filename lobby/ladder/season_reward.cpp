/*
 * Fills the plates of a season pack: show looks up a gift row and adds one plate per reward, and
 * the plate's Init takes the picture, its size and the count's visibility from the type of the
 * reward's id.
 */
#include "lobby/ladder/season_reward.h"

#include "core/content/data_manager.h"
#include "core/content/number_cells.h"
#include "economy/owned/reward_list.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"

void SeasonReward::Init(int id, int count) {
    constexpr engine::Vec2 Picture{98, 98}, Prop{68, 75};
    const std::string type = itemType(id);
    gameObject->at("icon").setSize(type == "prop" ? Prop : Picture);
    SpriteManager::GetReword(id, gameObject->at("icon").need<engine::Image>());
    // Medals and avatar frames hide the number, though its text is still set below.
    gameObject->at("number").setActive(type != "medal" && type != "avatarframe");
    gameObject->at("number").need<engine::Text>().setText("x" + std::to_string(count));
}

SeasonPack::SeasonPack(engine::Node& content, engine::Node& plate) : plates_(content, &plate, false) {
    plates_.setView.ConstrainCout = 4;
    plates_.setView.spacing = {5, 17};
}

std::size_t SeasonPack::show(int gift) {
    // Cleared before the lookup, so an unknown gift leaves none of the last pack's plates behind.
    plates_.Clear();
    const auto row = DataManager::GetConfig<Config::data_06_Gift>(gift);
    if (!row) return 0;
    for (const Config::Numbers& reward : row->reward)
        plates_.Add()->Init(Config::numberIn(reward, 0), Config::numberIn(reward, 1));
    return row->reward.size();
}
