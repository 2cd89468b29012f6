#pragma once

#include <optional>
#include <span>
#include <vector>

#include "board/rules/board.h"
#include "board/rules/moves.h"
#include "board/rules/step.h"

namespace Game {

/// Numbered as in the messages, so that a cast converts either way.
enum PropsKind : std::int32_t {
    PkBomb = 101,
    PkDuck = 102,
    PkPaint = 103,
    PkDragonfly = 104,
    PkMagicHat = 105,
    PkBalloon = 106,
    PkOwl = 107,
    PkRocket = 108,
    PkLaser = 109,
    PkSrLightning = 200,
    PkSrUfo = 201,
    PkSrCaptainDuck = 202,
    PkSrEmperor = 203,
    PkSrSnake = 204,
    PkSrPunkBoy = 205,
    PkSrLaba = 206,  // the slot machine
    PkSrDeng = 207,  // the lamp
    PkSrMagician = 208,
};

/// A tile that a prop gives another colour or makes special, and what it becomes.
struct changed_star {
    cell at;
    star_face face;
    bool operator==(const changed_star&) const = default;
};

/// One use of a prop, complete before anything moves: what the rules do with it and all that its picture needs. It is
/// the same whether the local player has chosen it or a server tells of it.
struct prop_play {
    PropsKind kind;

    /// What it aims at, in its own order:
    ///   bomb, rocket, laser    the one cell
    ///   dragonfly, UFO         the tiles that it takes
    ///   balloon                the lowest cell of each column
    ///   lightning, emperor     the tiles of the colour
    ///   captain duck           the leftmost cell of each row
    ///   snake                  its path
    ///   punk boy               the two ends of each line, one line after the other
    ///   his second stage       the board's specials, of which the one in `hit` goes off
    std::vector<cell> aims = {};
    /// Paint, emperor, snake, magician: the colour that it has chosen.
    BlockKind colour = BkUnknown;
    /// Paint, hat, captain duck, emperor, punk boy, slot machine, magician.
    std::vector<changed_star> changes = {};
    /// The owl's.
    std::vector<swap_move> swaps = {};
    /// The duck's new tiles, from the left; none when a special in the lowest row goes off instead.
    std::vector<new_star> row = {};
    /// The punk boy's special, after all that his lines have set off.
    bool second_stage = false;

    /// How its cascade starts: tiles that are cleared at once, or tiles that are tested as if they had fallen. What a
    /// server tells of comes with its steps instead.
    cells hit = {}, moved = {};
};

/// Seconds that the turn's clock stands still, and after which the board is hit.
struct prop_time {
    float pause, hit;
};
prop_time time_of(const prop_play& play);

bool has_special(const board& board, cells among);

/// Makes the changes and swaps, and puts the new tiles over their columns. What is hit stays for the cascade.
void apply(board& board, const prop_play& play);

/// Plays a whole stage, drawing its new tiles.
std::vector<step> resolve(board& board, ny_Random& random, const prop_play& play, move_state& move);

struct prop_row {
    PropsKind kind;
    bool picks;      // the player picks a tile
    prop_time time;  // how long it takes at least,
    float each;      // and how much longer for each aim or swap
    /// Makes all draws of a use, in the order in which both sides make them. `picked` counts only for those that pick.
    prop_play (*choose)(const board& board, ny_Random& random, cell picked);
};

std::span<const prop_row> all_props();
/// None for an unknown kind.
const prop_row* find_prop(int kind);

/// The punk boy gives a line the colour of its first end, whichever of the two that is.
void paint_line(const board& board, prop_play& play, cell from, cell to);
/// His second stage, on a board that has come to rest: with the special that was chosen, or a drawn one, if there is
/// any.
prop_play fire_special(const board& board, cell chosen);
std::optional<prop_play> draw_special(const board& board, ny_Random& random);

}  // namespace Game
