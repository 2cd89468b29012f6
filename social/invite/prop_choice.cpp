/*
 * Draws the prop a player has chosen: openly with its own picture, or covered with a picture that
 * tells only its quality.
 */
#include "social/invite/prop_choice.h"

#include <algorithm>

#include "economy/owned/prop_part.h"
#include "ui/look/sprite_manager.h"

namespace {

/// By quality, from 1 on.
constexpr const char* covers[] = {"jin", "yin", "tong", "zi"};

}  // namespace

bool PropChoice::Init(int prop, bool shown) {
    const int id = std::max(prop, PropPart::ins().IdlePropId);
    // The new pair is stored and the former one compared with it, so a repeated call draws
    // nothing.
    if (const std::pair next(id, shown); std::exchange(now_, next) == next) return false;
    engine::Image& picture = root_->at("prop").need<engine::Image>();
    SpriteManager::GetPropBg(id, root_->at("bg").need<engine::Image>());
    if (shown) {
        SpriteManager::GetProp(id, picture);
        return true;
    }
    const auto row = DataManager::GetConfig<Config::data_01_Prop>(id);
    // Quality 1 takes covers[0], the child "jin". A missing row or a quality beyond the table
    // leaves the picture as it was.
    if (row && row->Quality >= 1 && row->Quality <= static_cast<int>(std::size(covers)))
        picture.setSprite(root_->at(covers[row->Quality - 1]).need<engine::Image>().sprite());
    return true;
}
