#include "match_view/match_background.h"

#include "account/user_part.h"
#include "core/resources/resource_manager.h"

void showMatchBackground(engine::Image& picture) {
    constexpr int TiersEach = 4, Finest = 5;
    const int level = UserPart::Level();
    const std::string name = "0" + std::to_string((level < TiersEach * Finest ? level / TiersEach : Finest) + 1);
    Manager::ResourceManager::LoadAssetSprite("bg/game_bg/" + name + ".ab", name,
                                              [shown = engine::Ref(picture)](engine::SpritePtr sprite) {
                                                  if (shown && sprite) shown->setSprite(sprite);
                                              });
}
