/*
 * Keeps a row of dots in step with a number of moves and lights them up. set_turn grows or shrinks
 * the row and fills the dots, while add_turn_ani only grows it; both let point_move slide the dots
 * to an even spacing. The delayed switching of lights hangs on this object's timers, so reset_ani
 * can drop it in one go before a new state is shown.
 */
#include "match_view/player_turn.h"

#include <algorithm>
#include <cmath>

#include "core/hub/frame_hub.h"
#include "ui/look/tweens.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr std::size_t FewestDots = 2;
/// Nobody has so many moves; a wrong number from the server must not fill the screen.
constexpr int MostDots = 10;

/// From the first dot to the last.
float spanOf(std::size_t dots) {
    // Three dots stand 40 apart and four about 33; two stand 60 apart and five 15.
    return dots == 3 ? 80 : dots == 4 ? 100 : 60;
}

}  // namespace

player_turn::player_turn(engine::Node& row) : go_turn(row), turn_list{row.at("01"), row.at("02")} {
    set_turn(0);
}

void player_turn::set_turn(int moves) {
    // Clamped before the cast, since a negative number would become a huge size. So -1 gives two
    // empty dots, and 99 gives ten full ones.
    const std::size_t wanted = std::max(static_cast<std::size_t>(std::clamp(moves, 0, MostDots)), FewestDots);
    for (; turn_list.size() > wanted; turn_list.pop_back()) turn_list.back()->destroy();
    while (turn_list.size() < wanted) add_dot();
    reset_ani();
    for (std::size_t i = 0; i < turn_list.size(); ++i)
        turn_list[i]->at("active").setActive(static_cast<int>(i) < moves);
    point_move();
}

void player_turn::add_dot() {
    const engine::Vec2 first = turn_list[0]->localPosition();
    const float step = turn_list[1]->localPosition().x - first.x;
    const engine::Ref<engine::Node> dot = turn_list[0]->clone();
    dot->setParent(go_turn.get());
    // The size is the index of the new dot: with dots at 0 and 30, the third lands at 60.
    dot->setLocalPosition({first.x + step * static_cast<float>(turn_list.size()), first.y});
    turn_list.push_back(dot);
}

void player_turn::point_move() {
    // A row may run to the left, so the sign of its first gap is kept. That gap, and the division
    // below, need the two dots that set_turn guarantees.
    const float direction = std::copysign(1.f, turn_list[1]->localPosition().x - turn_list[0]->localPosition().x);
    const float spacing = direction * spanOf(turn_list.size()) / static_cast<float>(turn_list.size() - 1);
    for (std::size_t i = 0; i < turn_list.size(); ++i)
        if (const float x = spacing * static_cast<float>(i); turn_list[i]->localPosition().x != x)
            std::make_shared<tweenPosX>(*turn_list[i], .5f)->MoveTo(x);
}

void player_turn::reset_ani() {
    ny_update::ClearLater(*this);
    // The dropped calls include those that would have put lights out, so it is done here.
    for (const auto& dot : turn_list) dot->at("light").setActive(false);
}

void player_turn::flash(std::size_t dot, float after, float seconds) {
    const auto show = [node = turn_list.at(dot)](bool on) {
        if (!node) return;
        node->at("light").setActive(on);
        if (on) node->at("active").setActive(true);
    };
    ny_update::doLater(
        *this, [show] { show(true); }, after);
    ny_update::doLater(
        *this, [show] { show(false); }, after + seconds);
}

void player_turn::reset_turn_ani(int seat) {
    set_turn(FewestDots);
    for (std::size_t i = 0; i < turn_list.size(); ++i) {
        turn_list[i]->at("active").setActive(false);
        // Seat 0 lights its dots at .2 and .4 s, seat 1 at .6 and .8 s, so the seats follow each
        // other without a gap. This must come after set_turn, which clears the timers.
        flash(i, .4f * static_cast<float>(seat) + .2f * static_cast<float>(i + 1), .5f);
    }
}

void player_turn::add_turn_ani(int moves) {
    // Ignored rather than clamped: with 0 moves there would be no dot to light.
    if (moves < 1 || moves > MostDots) return;
    reset_ani();
    while (turn_list.size() < static_cast<std::size_t>(moves)) add_dot();
    point_move();
    flash(static_cast<std::size_t>(moves) - 1, 0, 1);
}

}  // namespace Game
