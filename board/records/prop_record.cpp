/*
 * Turns the play of a prop and its outcome into the server's reply and back. reply_of writes the
 * kind, the places and the colours, and write puts the player and the steps into the data field.
 * On the way back result_of must come first, because play_of needs its steps as well as the reply
 * and the board. What the lists mean depends on the kind of prop, so reply_of and read must agree
 * on the layout for each kind. What cannot be read gives nullopt.
 */
#include "board/records/prop_record.h"

#include <algorithm>

namespace Game {
namespace {

constexpr int balloons = 3, captain_specials = 3;

void add(block_list& list, const std::vector<cell>& cells) {
    for (cell c : cells) *list.Add() = block_at(c);
}

void add(block_list& list, const std::vector<changed_star>& changes) {
    for (const auto& [at, face] : changes) *list.Add() = block_of(at, face);
}

cell star_of_colour(const board& board, BlockKind kind) {
    cell found;
    for (cell c : cells::all()) {
        // The last tile of the colour wins, and without one the default cell is returned. Any tile
        // of the colour will do for the snake, since its reader takes just the kind found there.
        if (board.GetStar(c)->kind == kind) found = c;
    }
    return found;
}

/// None when one lies off the board.
std::optional<std::vector<cell>> on_board(const block_list& blocks) {
    std::vector<cell> result;
    for (const VexMatch3::BlockInfo& block : blocks) {
        // One cell off the board rejects the whole list, whereas cells_of leaves such a cell out
        // and keeps the rest.
        if (!cell_of(block).on_board()) return std::nullopt;
        result.push_back(cell_of(block));
    }
    return result;
}

bool colour(int kind) {
    // This relies on the colours standing side by side in the enum, with BkRed first and BkPurple
    // last.
    return kind >= BkRed && kind <= BkPurple;
}

/// The special kind that a prop has given the tile; none for a tile without one.
std::optional<BlockFunct> special(const VexMatch3::BlockInfo& block) {
    const BlockFunct fun = star_of(block)->fun;
    return fun >= BfHorizontal && fun <= BkLightning ? std::optional(fun) : std::nullopt;
}

/// Each of these reads a play's own part out of the reply, and tells whether that could be read.

bool read_aims(prop_play& play, const block_list& blocks, size_t least) {
    const auto cells = on_board(blocks);
    // With a least of 0, as for PkSrUfo, an empty list is a valid play; with 1 it is refused.
    if (!cells || cells->size() < least) return false;
    play.aims = *cells;
    return true;
}

bool read_one_aim(prop_play& play, const block_list& blocks) {
    if (!read_aims(play, blocks, 1)) return false;
    // read_aims has made sure of one aim, so this can only shorten the list. The cells cut off had
    // to lie on the board too.
    play.aims.resize(1);
    return true;
}

bool read_columns(prop_play& play, const block_list& blocks) {
    // A balloon needs the column alone, so the block's own y is ignored and 0 stands in for it.
    for (const VexMatch3::BlockInfo& block : blocks) play.aims.push_back({block.pos_x(), 0});
    // The list is cut before it is checked: of five blocks the first three count, and two blocks
    // are too few.
    play.aims.resize(std::min<size_t>(play.aims.size(), balloons));
    return play.aims.size() == balloons && std::ranges::all_of(play.aims, &cell::on_board);
}

bool read_colours(prop_play& play, const block_list& blocks, const board& board) {
    const auto cells = on_board(blocks);
    // The first block gives the colour for all the cells. The test for an empty list must come
    // before blocks[0] is read.
    if (!cells || cells->empty() || !colour(blocks[0].block_kind())) return false;
    play.colour = static_cast<BlockKind>(blocks[0].block_kind());
    for (cell c : *cells) {
        star_face face = board.GetStar(c)->face();
        // The rest of the face stays as it is on the board, so a special tile keeps its function
        // in the new colour.
        face.kind = play.colour;
        play.changes.push_back({c, face});
    }
    return true;
}

bool read_special(prop_play& play, const VexMatch3::BlockInfo& block, const board& board) {
    const star_ref& star = board.GetStar(cell_of(block));
    const std::optional<BlockFunct> fun = special(block);
    if (!star || !fun) return false;
    // The function comes from the reply, but the place and the colour come from the board's own
    // tile.
    play.changes.push_back({star->pos(), {.fun = *fun, .tempFun = *fun, .kind = star->kind}});
    return true;
}

bool read_specials(prop_play& play, const block_list& blocks, const board& board) {
    // This stops at the first block that cannot be read. Changes added before it stay in the play,
    // but play_of then returns none of it.
    return std::ranges::all_of(blocks, [&](const auto& block) { return read_special(play, block, board); });
}

/// Specials first, then a cell of each row. There are three of each, unless the board has too few plain tiles.
bool read_captain(prop_play& play, const block_list& blocks, const board& board) {
    return std::ranges::all_of(blocks, [&](const VexMatch3::BlockInfo& block) {
        // A block lends a special only while no row has been read and fewer than three specials
        // are there. Special, plain, special therefore gives one change and two rows, because the
        // last block comes after a row.
        const bool lent = play.aims.empty() && play.changes.size() < captain_specials && special(block);
        if (lent) return read_special(play, block, board);
        play.aims.push_back({0, block.pos_y()});
        return play.aims.back().on_board();
    });
}

bool read_swaps(prop_play& play, const block_list& blocks) {
    const auto cells = on_board(blocks);
    if (!cells) return false;
    // Cells are taken in pairs, 0 with 1 and 2 with 3; of five cells the last is left over.
    for (size_t i = 1; i < cells->size(); i += 2) play.swaps.push_back({(*cells)[i - 1], (*cells)[i]});
    return true;
}

bool read_lines(prop_play& play, const block_list& blocks, const board& board) {
    const auto ends = on_board(blocks);
    if (!ends) return false;
    for (size_t i = 1; i < ends->size(); i += 2) {
        const cell from = (*ends)[i - 1], to = (*ends)[i];
        // A line must run along a row or a column: (1, 2) to (1, 5) passes, (1, 2) to (3, 5) does
        // not. Two equal ends pass as well.
        if (from.x != to.x && from.y != to.y) return false;
        paint_line(board, play, from, to);
    }
    return true;
}

/// One list for the colour's own tiles and for those that it takes over.
bool read_emperor(prop_play& play, const VexMatch3::UsePropsRsp& reply, const board& board) {
    const auto cells = on_board(reply.props_destroy_list());
    // An empty list is a valid play without a colour, since reply_of writes no block when the
    // colour is unknown.
    if (reply.black_list().empty()) return true;
    if (!cells || !colour(reply.black_list(0).block_kind())) return false;
    play.colour = static_cast<BlockKind>(reply.black_list(0).block_kind());
    for (cell c : *cells) {
        star_face face = board.GetStar(c)->face();
        // The exchange recolours the face and hands back its former kind, so one test also sorts
        // the tiles: for red, a red tile becomes an aim and a purple one a change to red.
        if (std::exchange(face.kind, play.colour) == play.colour) {
            play.aims.push_back(c);
        } else {
            play.changes.push_back({c, face});
        }
    }
    return true;
}

/// The colour is that of the second tile that the reply names; without one the path alone is shown.
bool read_snake(prop_play& play, const VexMatch3::UsePropsRsp& reply, const board& board) {
    if (!read_aims(play, reply.props_destroy_list(), 1)) return false;
    if (reply.black_list_size() < 2) return true;
    // The block gives the place alone, and the colour is read from the board there, because
    // reply_of writes this block without a kind.
    const star_ref& star = board.GetStar(cell_of(reply.black_list(1)));
    if (star) play.colour = star->kind;
    return star != nullptr;
}

/// The duck sweeps the first step itself, unless a special in its way goes off.
bool read_duck(prop_play& play, const result_list& steps, const board& board) {
    // In this case hit and row stay empty, and the steps are not looked at.
    if (has_special(board, cells::row(0))) return true;
    if (steps.empty()) return false;
    play.hit = cells_of(steps[0].clear_black());
    for (const VexMatch3::BlockInfo& block : steps[0].new_black()) {
        play.row.push_back({cell_of(block), static_cast<BlockKind>(block.block_kind()), BfNormal});
    }
    // The row needs at least one new tile, and each must lie on the board and have a plain colour.
    return !play.row.empty() &&
           std::ranges::all_of(play.row, [](const new_star& star) { return star.at.on_board() && colour(star.kind); });
}

bool read(prop_play& play, const VexMatch3::UsePropsRsp& reply, const prop_result& result, const board& board) {
    const block_list& black = reply.black_list();
    switch (play.kind) {
        case PkBomb:
        case PkRocket:
        case PkLaser:
            return read_one_aim(play, black);
        case PkDuck:
            return read_duck(play, result.steps, board);
        case PkPaint:
        case PkSrMagician:
            return read_colours(play, black, board);
        case PkDragonfly:
            return read_aims(play, reply.props_destroy_list(), 1);
        case PkSrUfo:
            return read_aims(play, reply.props_destroy_list(), 0);
        case PkSrLightning:
            return read_aims(play, black, 1);
        case PkBalloon:
            return read_columns(play, black);
        case PkOwl:
            return read_swaps(play, black);
        case PkMagicHat:
        case PkSrLaba:
            return read_specials(play, black, board);
        case PkSrCaptainDuck:
            return read_captain(play, black, board);
        case PkSrEmperor:
            return read_emperor(play, reply, board);
        case PkSrSnake:
            return read_snake(play, reply, board);
        case PkSrPunkBoy:
            return read_lines(play, black, board);
        case PkSrDeng:
            return true;
    }
    // A kind without a case above is refused. A new prop needs one there, and one in reply_of too
    // unless the default layout suits it.
    return false;
}

/// The punk boy's data.
std::string write_stages(const prop_result& result) {
    VexMatch3::PropsMatchNewResults data;
    *data.mutable_cur_player() = result.player;
    *data.add_lists()->mutable_block_match_result_list() = result.steps;
    // The second list is written only for a special, with its cell in front of its steps.
    // read_stages takes that cell as the sign of a second stage.
    if (result.special) {
        VexMatch3::PropsMatchNewResult& second = *data.add_lists();
        *second.add_block_list() = block_at(*result.special);
        *second.mutable_block_match_result_list() = result.special_steps;
    }
    return data.SerializeAsString();
}

std::optional<prop_result> read_stages(const std::string& data) {
    VexMatch3::PropsMatchNewResults read;
    // Empty data can parse as an empty message, so the lists are tested as well.
    if (!read.ParseFromString(data) || read.lists().empty()) return std::nullopt;
    prop_result result{.player = read.cur_player(), .steps = read.lists(0).block_match_result_list()};
    if (read.lists_size() < 2 || read.lists(1).block_list().empty()) return result;
    result.special = cell_of(read.lists(1).block_list(0));
    result.special_steps = read.lists(1).block_match_result_list();
    // A special off the board makes the whole result unreadable, the first stage included.
    return result.special->on_board() ? std::optional(result) : std::nullopt;
}

}  // namespace

VexMatch3::UsePropsRsp reply_of(const prop_play& play, const board& board) {
    VexMatch3::UsePropsRsp reply;
    reply.set_props_kind(static_cast<GameCommon::PropsKind>(play.kind));
    block_list& black = *reply.mutable_black_list();
    block_list& destroyed = *reply.mutable_props_destroy_list();
    switch (play.kind) {
        case PkDragonfly:
        case PkSrUfo:
            add(destroyed, play.aims);
            break;
        case PkSrEmperor:
            // The colour travels on the first aim, so a play with a known colour must have at
            // least one. read_emperor looks at this block's kind, not at its place.
            if (play.colour != BkUnknown) *black.Add() = block_of(play.aims[0], {.kind = play.colour});
            add(destroyed, play.aims);
            // Aims and changes share one list; read_emperor parts them again by the colours on the
            // board.
            add(destroyed, play.changes);
            break;
        case PkSrSnake:
            *black.Add() = block_at(play.aims[0]);
            *black.Add() = block_at(star_of_colour(board, play.colour));
            add(destroyed, play.aims);
            break;
        case PkSrPunkBoy:
            // The aims must stand in pairs, the two ends of each line, because read_lines takes
            // them two by two.
            add(black, play.aims);
            break;
        default:
            // Changes go before aims, since read_captain tells specials from rows by this order.
            add(black, play.changes);
            add(black, play.aims);
            // Both cells of a swap follow each other, as read_swaps expects.
            for (const auto& [from, to] : play.swaps) add(black, std::vector{from, to});
    }
    return reply;
}

void write(VexMatch3::UsePropsRsp& reply, const prop_result& result) {
    // The kind chooses the format of the data, so it must be set in the reply before this call;
    // reply_of does that. result_of makes the same choice when it reads.
    if (reply.props_kind() == GameCommon::PkSrPunkBoy) return reply.set_data(write_stages(result));
    VexMatch3::PropsMatchResult data;
    *data.mutable_cur_player() = result.player;
    *data.mutable_block_match_result_list() = result.steps;
    reply.set_data(data.SerializeAsString());
}

std::optional<prop_result> result_of(const VexMatch3::UsePropsRsp& reply) {
    if (reply.props_kind() == GameCommon::PkSrPunkBoy) return read_stages(reply.data());
    VexMatch3::PropsMatchResult data;
    if (!data.ParseFromString(reply.data())) return std::nullopt;
    return prop_result{.player = data.cur_player(), .steps = data.block_match_result_list()};
}

std::optional<prop_play> play_of(const VexMatch3::UsePropsRsp& reply, const prop_result& result, const board& board) {
    prop_play play{.kind = static_cast<PropsKind>(reply.props_kind())};
    if (!read(play, reply, result, board)) return std::nullopt;
    return play;
}

}  // namespace Game
