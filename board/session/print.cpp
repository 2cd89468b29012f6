/*
 * Writes boards, tiles and players as text for the debug log. The text functions write one cell,
 * while row, grid and table_of lay the cells out, so a local board and a server's table come out
 * in the same form and can be compared by eye. The functions that return a string always build it;
 * those that log do nothing unless Loger::isDebug is set.
 */
#include "board/session/print.h"

#include <fmt/format.h>

#include "core/tools/loger.h"

namespace Game {
namespace {

// A fun of 2 and a kind of 3 give "23,".
std::string text(const star_ref& star) {
    return star ? fmt::format("{}{},", int(star->fun), int(star->kind)) : "[  ],";
}
// The temporary value stands in the middle: fun 2, tempFun 0 and kind 3 give "203,".
std::string text_temp(const star_ref& star) {
    return star ? fmt::format("{}{}{},", int(star->fun), int(star->tempFun), int(star->kind)) : "[  ],";
}
std::string text(const VexMatch3::BlockInfo* block) {
    return block ? fmt::format("{}{},", int(block->block_finct()), int(block->block_kind())) : "[  ],";
}
std::string text_temp(const VexMatch3::BlockInfo* block) {
    if (!block) return "[  ],";
    return fmt::format("{}{}{},", int(block->block_finct()), int(block->tmp_block_finct()), int(block->block_kind()));
}

template <class Text>
std::string row(int y, Text cell_text) {
    std::string line;
    for (int x = 0; x < board_size; ++x) line += cell_text(cell{x, y});
    return line;
}

/// From the top row down.
template <class Text>
std::string grid(Text row_text) {
    std::string lines;
    for (int y = board_size - 1; y >= 0; --y) lines += row_text(y) + "\n";
    return lines;
}

template <class Text>
std::string table_of(Text cell_text) {
    return grid([&](int y) { return row(y, cell_text); });
}

}  // namespace

std::string GamePart_Print::StrS77(const board& board) {
    return table_of([&](cell c) { return text(board.GetStar(c)); });
}
// Shows tempFun as well, which StrS77 leaves out; refresh uses this form for both of its boards.
std::string GamePart_Print::StrS771(const board& board) {
    return table_of([&](cell c) { return text_temp(board.GetStar(c)); });
}
std::string GamePart_Print::StrTable(const VexMatch3::BlockTable& table) {
    return table_of([&](cell c) { return text(block_in(table, c)); });
}
std::string GamePart_Print::StrTable1(const VexMatch3::BlockTable& table) {
    return table_of([&](cell c) { return text_temp(block_in(table, c)); });
}

void GamePart_Print::S77(const board& board, std::string_view key) {
    if (Loger::isDebug) Loger::Debug(fmt::format("========={}=========\n{}", key, StrS77(board)));
}

void GamePart_Print::gStars(std::span<const star_ref> stars, std::string_view key) {
    if (!Loger::isDebug) return;
    board laid;
    for (const star_ref& star : stars) {
        // A tile is laid at its own position, so an empty reference or one off the board has no
        // cell here and is left out. Of two tiles on one cell, the later is shown.
        if (star && star->pos().on_board()) laid.Stars_7x7[star->pos()] = star;
    }
    S77(laid, key);
}

void GamePart_Print::StarList(std::span<const star_ref> stars, std::string_view key) {
    if (!Loger::isDebug) return;
    std::string lines = fmt::format("==========={}===========\n", key);
    for (const star_ref& star : stars) lines += fmt::format("({},{}),\n", star->posX, star->posY);
    Loger::Debug(lines);
}

void GamePart_Print::swap(cell a, cell b, const board& board) {
    if (!Loger::isDebug) return;
    Loger::Debug(fmt::format("========移动方块 ({0},{1}) <<>> ({2},{3})\n{4}", a.x, a.y, b.x, b.y, StrS77(board)));
}

// Sets the own tiles beside the server's blocks, row by row: the own on the left, then two tabs,
// then the server's. A cell that a list does not name is written as "[  ],", so a difference shows
// as a gap on one side.
void GamePart_Print::result_destroy(std::span<const game_star> stars, const block_list& blocks, std::string_view key) {
    if (!Loger::isDebug) return;
    const auto own = [&](cell c) {
        const auto star = std::ranges::find(stars, c, &game_star::pos);
        // The text function for tiles takes a shared pointer, so the found tile is copied into a
        // new one just for writing.
        return text(star == stars.end() ? nullptr : std::make_shared<game_star>(*star));
    };
    const auto servers = [&](cell c) {
        const auto block = std::ranges::find(blocks, c, cell_of);
        return text(block == blocks.end() ? nullptr : &*block);
    };
    Loger::Debug(fmt::format("========={}=========\n{}", key,
                             grid([&](int y) { return row(y, own) + "\t\t" + row(y, servers); })));
}

void GamePart_Print::refresh(const board& board, const VexMatch3::BlockTable& table) {
    if (!Loger::isDebug) return;
    Loger::Debug("========= 交换前========== \n" + StrS771(board) + "========= 交换后 ============= \n" +
                 StrTable1(table));
}

// The verdict in same is the caller's; the two boards are written out here but not compared.
void GamePart_Print::S77_Table(const board& board, const VexMatch3::BlockTable& table, bool same) {
    if (!Loger::isDebug) return;
    Loger::Debug("=========== 客户端棋盘=========== \n" + StrS77(board) + "=========== 服务端棋盘 ============ \n" +
                 StrTable(table) + (same ? "===== 正确" : "===== 错误"));
}

// Logs what matters for each kind of prop; a kind without a case writes nothing. The tiles are
// looked up in the board as it is passed in, so the caller decides which state is shown.
void GamePart_Print::prop(const prop_play& play, const board& board) {
    if (!Loger::isDebug) return;
    std::vector<star_ref> aims, changes;
    for (cell c : play.aims) aims.push_back(board.GetStar(c));
    for (const changed_star& change : play.changes) changes.push_back(board.GetStar(change.at));
    switch (play.kind) {
        case PkDragonfly:
            return StarList(aims, "");
        case PkOwl:
            // One log entry for each swap, from the cells alone.
            for (const auto& [from, to] : play.swaps)
                Loger::Debug(fmt::format("交换：x:{0},y:{1},<>,x:{2},y:{3}", from.x, from.y, to.x, to.y));
            return;
        case PkSrUfo:
            return S77(board, "ufo前棋盘");
        case PkSrEmperor:
            gStars(aims, "原颜色块");
            return gStars(changes, "改颜色块");
        // Lists the positions of those aims that have the play's colour, one on each line.
        case PkSrSnake: {
            std::string coins;
            for (const star_ref& star : aims)
                if (star->kind == play.colour) coins += fmt::format("{},{}\n", star->posX, star->posY);
            return Loger::Debug(coins);
        }
        case PkSrLaba:
            // Counts the changes themselves, including those whose cell holds no tile.
            return Loger::Debug(fmt::format("stats:{}", changes.size()));
        default:
            return;
    }
}

// Skills are written in list order, 1 for one that can be used and 0 for one that cannot: if only
// the second of three cannot, the line ends in "skills 1 0 1".
std::string GamePart_Print::StrPlayer(const VexMatch3::PlayerInfo& player) {
    std::string line = fmt::format("{}: {} points, {} moves, {} energy, skills", player.usr_basic_info().uid(),
                                   player.score(), player.remain_play_times(), player.props().energy_points());
    for (const VexMatch3::Skills& skill : player.skills_list()) line += skill.can_use() ? " 1" : " 0";
    return line + "\n";
}

}  // namespace Game
