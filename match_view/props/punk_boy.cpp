/*
 * Shows the two stages of one prop. In the first, a can runs along each line, and the tiles it
 * passes are marked and revealed in turn. In the second, a frame jumps from aim to aim and stops
 * at the tile that is hit.
 */
#include <algorithm>

#include "board/session/game_part.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_205::timeline(const prop_play& play) {
    constexpr float Sprays = 2.05f, Beat = .95f;
    const std::size_t lines = play.aims.size() / 2;
    const Part boy = show("spine", {0, 600}, "1");
    after(Sprays, [=] { eProp::play(boy, "2", true); });
    // He stays for the last line.
    after(Sprays + Beat * (lines > 3 ? 2 : 1), [=] { eProp::play(boy, "3"); });
    // Aims come in pairs, the two ends of a line: 0 and 1, then 2 and 3.
    each(lines, 2, .5f, [=, this](std::size_t i) { spray(play.aims[2 * i], play.aims[2 * i + 1]); });
}

/// A can runs along the line, from the lower or left end to the other.
void eProp_205::spray(cell from, cell to) {
    constexpr engine::Vec2 Beside{110, 50};
    constexpr float Seconds = .5f;
    // The board already holds the new tiles, so the one at the start gives the colour of the line.
    const std::string colour = std::to_string(slotOf(GamePart::board.GetStar(from)->kind) + 1);
    const Part can = show("gun/" + colour, pointOf(from) + Beside);
    move(can, pointOf(to) + Beside, Seconds);
    after(2 * Seconds, [=] { can->setActive(false); });
    // One of the differences is zero on a straight line, and `from` must be the lower or left end
    // to keep the sum from going negative. From (1,3) to (5,3) there are 4 steps and 5 cells.
    const int steps = to.x - from.x + to.y - from.y;
    const cell step{to.x > from.x, to.y > from.y};
    // With 4 steps the gap is .5 / 4.2, about .119, so the last cell is painted at .476, just
    // before the can stops. The .2 also keeps the divisor above zero for a line of one cell.
    each(static_cast<std::size_t>(steps) + 1, 0, Seconds / (static_cast<float>(steps) + .2f), [=, this](std::size_t i) {
        const int done = static_cast<int>(i);
        paint({from.x + step.x * done, from.y + step.y * done}, colour);
        during(.2f, [=](float v) { can->setTurn(-30 * thereAndBack(v)); });
    });
}

void eProp_205::paint(cell at, const std::string& colour) {
    const Part mark = put(InBoard, "qi/" + colour, pointOf(at) + engine::Vec2{5, 0});
    mark->setScale(.5f);
    grow(mark, {1, 1}, .1f);
    put("spine_qi", pointOf(at), colour.c_str());
    gPropMgr::Reveal(at);
}

/// A frame runs over the board's specials and stops at the one that goes off.
void eProp_205_special::timeline(const prop_play& play) {
    const std::size_t count = play.aims.size();
    const auto chosen = static_cast<std::size_t>(std::ranges::find(play.aims, play.hit.first()) - play.aims.begin());
    // Fewer aims get more rounds: 2, 3 and 4 aims give 5, 4 and 3, and larger counts give 2.
    const std::size_t rounds = count < 2 ? 1 : count < 5 ? 7 - count : 2;
    // With 3 aims and the second one chosen, this is 1 + 3 * 4 + 1 = 14; the last index is 13, and
    // 13 % 3 = 1 is the chosen aim.
    const std::size_t steps = chosen + count * rounds + 1;
    const Part frame = put(InBoard, "Image", pointOf(play.aims.at(0)));
    each(steps, 0, (count < 2 ? .1f : 1.5f) / static_cast<float>(steps),
         [=](std::size_t i) { frame->setLocalPosition(pointOf(play.aims[i % count])); });
}

}  // namespace Game
