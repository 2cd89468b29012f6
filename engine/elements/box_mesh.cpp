/*
 * Builds the mesh of a rounded box in layers from back to front: shadow, outline, lip, face, then
 * a shine or the pressed tint, and stitches. The order of the calls matters, as later layers cover
 * earlier ones. y grows upwards here, so the lip shows below the face.
 */
#include "engine/elements/box_mesh.h"

#include <algorithm>

namespace engine {
namespace {

struct Look {
    std::string_view name;
    std::uint32_t top, bottom, lip, line, stitch;
};
// The first entry also serves for unknown names, and makeBoxMesh treats it specially by its place:
// no shine, and stronger stitches.
constexpr Look looks[] = {
    {"cream", 0xFFFDF6, 0xFFF1DA, 0xE9C493, 0xB07B4C, 0xEBCB9F},
    {"coral", 0xFF9C93, 0xF4516C, 0xC9304F, 0x8C1B3D, 0xFFD3CF},
    {"teal", 0x8BE6E4, 0x2FB5CE, 0x1D8BA8, 0x14607A, 0xD6FBF8},
    {"gold", 0xFFEB8F, 0xFFBB26, 0xE0900F, 0x8F5206, 0xFFF8D2},
    {"lilac", 0xC9AEFA, 0x8E63DD, 0x6A40BA, 0x4C2290, 0xEADCFF},
    {"green", 0xBDF08F, 0x5AC552, 0x339A41, 0x1C6A35, 0xEBFFD6},
    {"sky", 0xA5E0FF, 0x4AACF2, 0x237FCB, 0x14509A, 0xE2F5FF},
    {"mute", 0xEEE7F0, 0xDDD2E2, 0xC2B3CB, 0xA493B0, 0xF7F2F9},
};

constexpr float Line = 4, PressedLip = 3, ShadowDrop = 7, PressedShadowDrop = 3;

// A negative amount makes it larger: 100 by 40 with -2 becomes 104 by 44.
Rect inset(const Rect& rect, float by) {
    return {rect.x + by, rect.y + by, rect.w - 2 * by, rect.h - 2 * by};
}

}  // namespace

// How far the face of a pressed box goes down: a lip of 8 gives 5, one of 3 or less gives 0.
float sunkBy(const Image::Box& box) {
    return std::max(box.lip - PressedLip, 0.f);
}

Mesh makeBoxMesh(const Image::Box& box, const Rect& rect, float soft) {
    const Look* look =
        std::find_if(std::begin(looks), std::end(looks), [&](const Look& l) { return l.name == box.look; });
    if (look == std::end(looks)) look = looks;
    const bool cream = look == looks;
    const auto plain = [](std::uint32_t rgb, float alpha = 1) {
        return Shade{Color::hex(rgb, alpha), Color::hex(rgb, alpha)};
    };

    Mesh mesh;
    if (box.shadow) {
        Rect shadow = rect;
        shadow.y -= box.pressed ? PressedShadowDrop : ShadowDrop;
        addRoundRect(mesh, shadow, box.radius, plain(0x4A2756, .2f), soft);
    }
    // The outline lies half outside the rectangle and half inside; the radii differ by the same 4,
    // so the corners stay parallel.
    addRoundRect(mesh, inset(rect, -Line / 2), box.radius + Line / 2, plain(look->line), soft);
    addRoundRect(mesh, inset(rect, Line / 2), std::max(box.radius - Line / 2, 2.f), plain(look->lip), soft);

    // The face leaves the lip free below it, and sinks onto it when pressed.
    Rect face = inset(rect, Line / 2);
    // For a height of 60 and a lip of 8, the face is 48 high and begins 10 above the bottom, or 5
    // when pressed.
    face.h -= box.lip;
    face.y += box.pressed ? PressedLip : box.lip;
    const float radius = std::max(box.radius - Line / 2, 2.f);
    addRoundRect(mesh, face, radius, {Color::hex(look->top), Color::hex(look->bottom)}, soft);
    if (box.pressed) {
        addRoundRect(mesh, face, radius, plain(look->lip, .35f), soft);
    } else if (box.shine && !cream) {
        const float height = face.h * .36f;
        const Rect shine{rect.x + 8, face.y + face.h - 5 - height, rect.w - 16, height};
        // At most half the height of the shine, as .18 is half of .36.
        addRoundRect(mesh, shine, std::min(box.radius - 6, face.h * .18f),
                     {Color::hex(0xFFFFFF, .6f), Color::hex(0xFFFFFF, .05f)}, soft);
    }
    if (box.stitch) {
        // Leaves 7 free on each side of the face, which itself begins 2 inside the rectangle; a
        // box too small for that gets no stitches.
        const Rect seam{rect.x + 9, face.y + 7, rect.w - 18, face.h - 14};
        if (!seam.empty())
            addStitches(mesh, seam, std::max(box.radius - 9, 3.f), Color::hex(look->stitch, cream ? .9f : .6f), {},
                        soft);
    }
    return mesh;
}

}  // namespace engine
