/*
 * Picks one of six background pictures by the player's level and puts it in place once it has
 * loaded, if the image still exists.
 */
#include "match_view/match_background.h"

#include "account/user_part.h"
#include "core/resources/resource_manager.h"
#include "core/tools/loger.h"

void showMatchBackground(engine::Image& picture) {
    constexpr int TiersEach = 4, Finest = 5;
    const int level = UserPart::Level();
    // Four levels share a picture: 0 to 3 give "01", 19 gives "05", and from 20 on it stays "06".
    const int index = level < TiersEach * Finest ? level / TiersEach : Finest;
    Loger::Debug("========================index" + std::to_string(index));
    const std::string name = "0" + std::to_string(index + 1);
    Manager::ResourceManager::LoadAssetSprite("bg/game_bg/" + name + ".ab", name,
                                              [shown = engine::Ref(picture)](engine::SpritePtr sprite) {
                                                  if (shown && sprite) shown->setSprite(sprite);
                                              });
}
