/*
 * Turns a finger's drag into a swap of two neighbouring tiles and carries an accepted swap on to
 * the cascade. Start remembers the tile, Move sums up the drag until it has a direction, and
 * CheckSwaper tries the swap and hands it to PlaySwape to be shown. The state is static, so there
 * is one swipe at a time, and Swaping bars Start and Move until the delayed finish or Cancel
 * lowers it. SwapeStar is a separate way in that leaves the swipe's state alone.
 */
#include "board/session/game_swaper.h"

#include <cmath>

#include "board/rules/moves.h"
#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/test_logic.h"
#include "core/content/content_ids.h"
#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr const char* key = "game_swaper";
constexpr int swap_sound = 26_sound;
constexpr float chosen = 20;   // units from which a drag has a direction
constexpr float dropped = 10;  // and within which it has lost it again

void play_sound() {
    GamePart::view()->PlaySound(swap_sound);
}

}  // namespace

void game_swaper::Start(const star_ref& star) {
    if (Swaping) return;
    Cancel();
    if (!star || !GamePart::CanPlay()) return;
    star->play_touch(0);
    touch_star = star;
}

void game_swaper::Cancel() {
    ny_update::ClearLater(key);
    // The finish that would have lowered the flag is dropped with the key, so it must be lowered
    // here or no touch would count again.
    Swaping = false;
    touch_star = nullptr;
    move_value = {};
    dir_ = dir::none;
}

void game_swaper::Move(drag step) {
    if (!touch_star || Swaping) return;
    move_value.x += step.x;
    move_value.y += step.y;
    const dir before = dir_;
    check_dir();
    // Only a newly gained direction tries a swap. While it is kept, further steps do nothing, even
    // if the neighbour was off the board.
    if (dir_ == dir::none || dir_ == before) return;
    // Indexed by dir, so the order must stay none, L, R, U, D.
    constexpr cell steps[] = {{0, 0}, {-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const cell next = touch_star->pos() + steps[static_cast<int>(dir_)];
    // Off the board there is nobody; the finger may come back.
    if (const star_ref second = GamePart::GetStar(next.x, next.y)) CheckSwaper(second);
}

void game_swaper::check_dir() {
    const auto [x, y] = move_value;
    switch (dir_) {
        case dir::none:
            if (std::abs(x) <= chosen && std::abs(y) <= chosen) return;
            // A drag of (25, -30) is longer along y, and y is negative, so it becomes D. Equal
            // lengths count as vertical.
            dir_ = std::abs(x) > std::abs(y) ? (x > 0 ? dir::R : dir::L) : (y > 0 ? dir::U : dir::D);
            return;
        case dir::L:
            // An L gained at x = -25 holds at -10 and is lost at -9, so trembling around 20 does
            // not try the swap again and again.
            if (x > -dropped) dir_ = dir::none;
            return;
        case dir::R:
            if (x < dropped) dir_ = dir::none;
            return;
        case dir::U:
            if (y < dropped) dir_ = dir::none;
            return;
        case dir::D:
            if (y > -dropped) dir_ = dir::none;
            return;
    }
}

void game_swaper::CheckSwaper(const star_ref& second) {
    const cell from = touch_star->pos();
    const cell to = second->pos();
    const cells origins = apply_swap(GamePart::board, from, to);
    // Emptying touch_star ends the swipe: later steps return at once until Start sets a tile
    // again.
    PlaySwape({.touched = std::exchange(touch_star, nullptr),
               .second = second,
               .from = from,
               .to = to,
               .time = origins.empty() ? timing::refused_swap : timing::own_swap,
               .refused = origins.empty(),
               .merges = second->fun2 != BfNormal});
    if (origins.empty()) return;
    GamePart::LOGIC.queue_destroy = origins;
    test_logic::is_checking = true;
    if (!GamePart::link().tutorial()) {
        GamePart::Swape(from, to);
        const auto cascade = [] {
            GamePart::LOGIC.reset_logic(play_type::normal);
            GamePart::LOGIC.runDestroy();
        };
        ny_update::doLater(game_logic2::key, cascade, timing::cascade_start);
    }
}

void game_swaper::PlaySwape(const shown_swap& swap) {
    Swaping = true;
    GamePart::view()->PlaySwape(swap);
    play_sound();
    if (swap.refused) ny_update::doLater(key, play_sound, swap.time / 2);
    const auto finish = [swap] {
        Swaping = false;
        // The listener is copied before the call, so it may replace OnSwapSuc while it runs.
        if (const auto heard = OnSwapSuc; heard && !swap.refused) heard(swap.touched, swap.second);
    };
    ny_update::doLater(key, finish, swap.time);
}

void game_swaper::SwapeStar(cell a, cell b, std::function<void()> action) {
    ny_update::doLater(game_logic2::key, play_sound, timing::shown_swap_wait);
    const star_ref first = GamePart::GetStar(a.x, a.y);
    const star_ref second = GamePart::GetStar(b.x, b.y);
    if (first && second) {
        GamePart::board.exchange(a, b);
        // The last one to move lies above the other.
        if (!first->special() || !second->special()) second->MoveToPos(timing::shown_swap_wait);
        first->MoveToPos(timing::shown_swap_wait);
    }
    if (action) ny_update::doLater(game_logic2::key, std::move(action), timing::shown_swap);
}

}  // namespace Game
