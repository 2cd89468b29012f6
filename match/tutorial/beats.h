#pragma once

#include <vector>

#include "board/rules/game_star.h"
#include "match/tutorial/match_script.h"

// What happens in the tutorial's match.
namespace GameGuide {

/// A cell, and the kind of special that fires or comes into being there.
struct tile {
    int x, y;
    Game::BlockFunct kind = Game::BfNormal, second = Game::BfNormal;
};
/// One step of what a move does. Nobody computes it: the board and its new tiles are always the same.
struct outcome {
    std::vector<tile> cleared, made;
};

/// The player is shown a swap, and makes it.
struct guided_swap {
    Game::cell a, b;
    /// He may begin with either tile.
    bool both_ways;
    int moves_left;
    outcome result;
};
/// The rival makes one himself.
struct shown_swap {
    Game::cell a, b;
    int moves_left;
    outcome result;
};

match_script::Beat bubble(int step);
match_script::Beat pause(float seconds);
/// The scene stands and its tiles have come down: both show their props.
match_script::Beat matchBegins();
/// A round begins with the player's turn.
match_script::Beat round(int number);
match_script::Beat rivalsTurn();
match_script::Beat guided(guided_swap swap);
match_script::Beat shown(shown_swap swap);
/// The player is shown his charged bomb, and throws it.
match_script::Beat guidedBomb(Game::cell at, std::vector<outcome> results);
/// His rival sheds a tear over that, while the score swells.
match_script::Beat applause();
/// He wins, and is shown the way out of the result.
match_script::Beat victory();

}  // namespace GameGuide
