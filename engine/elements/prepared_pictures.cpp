/*
 * Walks a tree of nodes and passes the textures of its images and skeletons to decodeAhead,
 * skipping images without a sprite.
 */
#include "engine/elements/prepared_pictures.h"

#include "engine/drawing/texture.h"
#include "engine/elements/image.h"
#include "engine/elements/shelf.h"
#include "engine/elements/skeleton.h"

namespace engine {

void preparePictures(const Node& below) {
    constexpr bool HiddenToo = true;
    for (const Image* image : below.collect<Image>(HiddenToo))
        if (image->sprite()) decodeAhead(image->sprite()->texture);
    // A puppet's whole list of names is used, since clips may switch slots to other pictures.
    for (const SkeletonGraphic* skeleton : below.collect<SkeletonGraphic>(HiddenToo))
        for (const std::string& picture : skeleton->puppet()->pictures)
            if (const SpritePtr sprite = findSprite(picture)) decodeAhead(sprite->texture);
}

}  // namespace engine
