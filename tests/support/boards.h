#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "board/rules/board.h"

namespace Game {

// Boards as text: seven lines, the top row first, each cell a special kind and a colour ("23," is a blue row special).
inline board read_board(const std::vector<std::string>& lines) {
    board result;
    for (int y = 0; y < board_size; ++y) {
        const char* letters = lines.at(static_cast<size_t>(board_size - 1 - y)).c_str();
        for (int x = 0; x < board_size; ++x, letters += 3) {
            const auto fun = static_cast<BlockFunct>(letters[0] - '0');
            const auto kind = static_cast<BlockKind>(letters[1] - '0');
            result.place({x, y}, std::make_shared<game_star>(cell{x, y}, kind, fun));
        }
    }
    return result;
}

inline std::vector<std::string> board_text(const board& board) {
    std::vector<std::string> lines;
    for (int y = board_size - 1; y >= 0; --y) {
        std::string& line = lines.emplace_back();
        for (int x = 0; x < board_size; ++x) {
            const star_ref& star = board.GetStar(x, y);
            line += star ? std::to_string(star->fun) + std::to_string(star->kind) + "," : "--,";
        }
    }
    return lines;
}

// A board of plain tiles on which nothing matches and nothing can.
inline board quiet_board() {
    board result;
    for (cell c : cells::all()) {
        result.place(c, std::make_shared<game_star>(c, static_cast<BlockKind>((c.x + 2 * c.y) % 6 + 1)));
    }
    return result;
}

inline void set(board& board, cell c, BlockKind kind, BlockFunct fun = BfNormal) {
    board.place(c, std::make_shared<game_star>(c, kind, fun));
}

}  // namespace Game
