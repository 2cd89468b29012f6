/*
 * Copies one of two things, never both: the box if there is one, otherwise the sprite.
 */
#include "ui/look/copied_look.h"

#include "engine/elements/image.h"
#include "engine/scene/node.h"

void copyLook(const engine::Node& from, engine::Node& to) {
    const engine::Image& look = from.need<engine::Image>();
    if (look.box())
        to.need<engine::Image>().setBox(*look.box());
    else
        to.need<engine::Image>().setSprite(look.sprite());
}
