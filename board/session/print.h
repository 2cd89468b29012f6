#pragma once

#include <span>
#include <string_view>

#include "board/records/block_info.h"
#include "board/rules/board.h"
#include "board/rules/props/prop_play.h"

namespace Game {

/// Boards in the debug log, where this client's and the server's can be laid side by side. Costs nothing while the log
/// is off.
struct GamePart_Print {
    static void S77(const board& board, std::string_view key);
    static void gStars(std::span<const star_ref> stars, std::string_view key);
    static void StarList(std::span<const star_ref> stars, std::string_view key);
    static void swap(cell a, cell b, const board& board);
    static void result_destroy(std::span<const game_star> stars, const block_list& blocks, std::string_view key);
    static void refresh(const board& board, const VexMatch3::BlockTable& table);
    static void S77_Table(const board& board, const VexMatch3::BlockTable& table, bool same);

    /// What a prop does, on the board as it was before.
    static void prop(const prop_play& play, const board& board);

    static std::string StrS77(const board& board);
    static std::string StrS771(const board& board);
    static std::string StrTable(const VexMatch3::BlockTable& table);
    static std::string StrTable1(const VexMatch3::BlockTable& table);
    /// What both sides must agree on about a player.
    static std::string StrPlayer(const VexMatch3::PlayerInfo& player);
};

}  // namespace Game
