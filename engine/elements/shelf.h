#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/identity.h"
#include "engine/drawing/sprite.h"
#include "engine/scene/puppet.h"

namespace engine {

/// Pictures and puppets by name, as templates and clips refer to them; none when nobody offers such a one.
SpritePtr findSprite(const std::string& name);
PuppetPtr findPuppet(const std::string& name);

/// What an open bundle offers. Puppets are read when somebody asks for them.
struct ShelfGoods {
    std::map<std::string, SpritePtr> sprites;
    std::map<std::string, std::function<PuppetPtr()>> puppets;
};
/// Of equal names the first one offered counts, until it is taken back.
void putOnShelf(const Identity& owner, const ShelfGoods& goods);
void takeFromShelf(const Identity& owner);

}  // namespace engine
