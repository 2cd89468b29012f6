#include <algorithm>
#include <map>
#include <numeric>

#include "board/session/game_part.h"
#include "match_view/props/eprops.h"

namespace Game {
namespace {

constexpr float TileSeconds = .25f;

/// Right, left, down or up.
char way(cell from, cell to) {
    if (from.x != to.x) return to.x > from.x ? 'r' : 'l';
    return to.y < from.y ? 'd' : 'u';
}

/// The piece that lies on a cell of the path, by the ways into it and out of it. What is crept to the left looks like
/// the same way crept back.
std::string pieceOf(const std::vector<cell>& path, std::size_t i) {
    static const std::map<std::string, std::string> alike{{"ll", "rr"}, {"lr", "rr"}, {"rl", "rr"}, {"lu", "dr"},
                                                          {"ul", "rd"}, {"dl", "ru"}, {"ld", "ur"}};
    const char in = i > 0 ? way(path[i - 1], path[i]) : 'r';
    const char out = i + 1 < path.size() ? way(path[i], path[i + 1]) : 'r';
    const std::string piece{in, out};
    const auto same = alike.find(piece);
    return "lines/" + (same == alike.end() ? piece : same->second);
}

/// A little beyond its end, and back.
float springing(float v) {
    return slowing(1.3f * v) / slowing(1.3f);
}

}  // namespace

void eProp_204::timeline(const prop_play& play) {
    const float creeping = TileSeconds * static_cast<float>(play.aims.size());
    const Part snake = show("spine", {0, 500}, "01");
    after(5, [=] { eProp::play(snake, "02", true); });
    after(creeping + 4.5f, [=] { eProp::play(snake, "03"); });
    after(3.5f, [=, this] {
        for (const cell at : play.aims)
            if (GamePart::board.GetStar(at)->kind == play.colour)
                move(put("gold", {0, 400}), pointOf(at), .5f, slowing);
    });
    after(4.5f, [=, this] {
        lay(play.aims);
        creep(play.aims);
    });
}

/// The pieces appear one after the other, the higher ones in front of the lower ones.
void eProp_204::lay(const std::vector<cell>& path) {
    std::vector<std::size_t> order(path.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](std::size_t i) { return std::pair(path[i].y, path[i].x); });
    for (const std::size_t i : order) {
        const Part piece = put(pieceOf(path, i), pointOf(path[i]));
        piece->setActive(false);
        after(TileSeconds * static_cast<float>(i + 1), [=, this] {
            piece->setActive(true);
            piece->setScale(.5f);
            grow(piece, {1.1f, 1.1f}, .2f, springing);
        });
    }
}

void eProp_204::creep(const std::vector<cell>& path) {
    const Part head = show("mSpine", {-400, 0}, "04", true);
    head->setSiblingIndex(sceneObject->children().size());
    each(path.size(), 0, TileSeconds, [=, this](std::size_t i) {
        const bool back = i > 0 && way(path[i - 1], path[i]) == 'l';
        head->setScale({back ? -1.f : 1.f, 1});
        move(head, pointOf(path[i]), TileSeconds);
    });
    after(TileSeconds * static_cast<float>(path.size()), [=, this] {
        head->setScale(1);
        move(head, {450, head->localPosition().y}, .3f);
    });
}

}  // namespace Game
