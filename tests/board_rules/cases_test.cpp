// Whole moves whose every figure was worked out by independent programs.
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "board/rules/moves.h"
#include "board/rules/step.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

using nlohmann::json;

// A file that cannot be opened reads as empty input, on which parse throws, so the test fails
// instead of passing without cases.
json load_cases() {
    std::ifstream file(TEST_DATA "/board_cases.json");
    return json::parse(file);
}

cell read_cell(const json& value) {
    return {value.at(0), value.at(1)};
}
json cell_json(cell c) {
    return json::array({c.x, c.y});
}

json cells_json(cells list) {
    json result = json::array();
    for (cell c : list) result.push_back(cell_json(c));
    return result;
}

double seconds(float value) {
    return std::round(value * 100.0) / 100.0;
}

// Must be called after the fall, since the board text shows the refilled board. Arrays are
// compared in order, so lightnings appear in the order the tiles were taken, and tiles that fired
// none are left out.
json step_json(const step_plan& plan, const step_fall& fall, int draws, const board& board) {
    json lightnings = json::array(), specials = json::array(), new_tiles = json::array();
    for (const taken_star& taken : plan.taken) {
        if (!taken.lightning.empty()) lightnings.push_back(cells_json(taken.lightning));
    }
    for (const new_special& special : plan.specials) {
        specials.push_back({{"cell", cell_json(special.at)}, {"funct", static_cast<int>(special.fun)}});
    }
    for (const new_star& star : fall.new_tiles) new_tiles.push_back({star.at.x, static_cast<int>(star.kind)});
    // Times add up along the step: the refill starts a fixed delay after the clearing, and the
    // step ends when the longest fall is over.
    const float refill = plan.delay + refill_delay;
    return {{"matched", cells_json(plan.matched)},
            {"hit_by_specials", cells_json(plan.hit)},
            {"lightnings", lightnings},
            {"cleared", cells_json(plan.cleared())},
            {"new_specials", specials},
            {"points", plan.points},
            {"energy", plan.energy},
            {"extra_move", plan.extra_move},
            {"new_tiles", new_tiles},
            {"draws", draws},
            {"seconds",
             {{"clear", seconds(plan.delay)}, {"refill", seconds(refill)}, {"end", seconds(refill + fall.longest)}}},
            {"board", board_text(board)}};
}

// A swap names its two cells, the hammer its one, a prop as many as it hits.
cells begin(board& board, const json& move) {
    // The swap already changes the board here and gives no origins when refused. The other moves
    // only name cells, which start after the move's name at index 0.
    if (move.at(0) == "swap") return apply_swap(board, read_cell(move.at(1)), read_cell(move.at(2)));
    cells origins;
    for (size_t i = 1; i < move.size(); ++i) origins.add(read_cell(move.at(i)));
    return origins;
}

// Runs one move step by step. The plan reads the board before anything is cleared, the fall needs
// the gaps, and the cells that fell give the origins of the next step, until there are none. A
// refused swap never enters the loop and reports no steps. The hammer counts as a normal play,
// only a prop as a prop.
json play(board& board, ny_Random& random, tile_source& source, BlockKind mover, const json& move) {
    move_state state{.play_type = move.at(0) == "prop" ? play_type::prop : play_type::normal, .play_kind = mover};
    json steps = json::array();
    int extra_moves = 0;
    cells origins = begin(board, move);
    const bool accepted = !origins.empty();
    while (!origins.empty()) {
        // Taken before the plan, so the step's draws include both the lightning targets and the
        // new tiles.
        const int used = random.count();
        const step_plan plan = plan_step(board, random, origins, state);
        clear_step(board, plan);
        const step_fall fall = fall_step(board, plan, source);
        steps.push_back(step_json(plan, fall, random.count() - used, board));
        extra_moves += plan.extra_move;
        origins = next_origins(board, fall);
    }
    return {{"accepted", accepted},
            {"points", state.all_socre},
            {"energy", state.energy},
            {"extra_moves", extra_moves},
            {"steps", steps}};
}

// On another player's turn: the colours that will fall into each column, next first.
void fill_queues(board& board, const json& queues) {
    int x = 0;
    for (const json& queue : queues) {
        for (const json& kind : queue) {
            // The row board_size is the first one above the board, as the rows on it start at 0.
            board.Stars_7xN[x].push_back(std::make_shared<game_star>(cell{x, board_size}, kind));
        }
        ++x;
    }
}

// A board without a move gives a JSON null, which is how a deadlock is compared.
json movable_cell(const board& board) {
    const auto movable = check_can_move(board);
    return movable ? cell_json(*movable) : json();
}

TEST(BoardCases, Generator) {
    const json cases = load_cases();
    for (const json& expected : cases.at("generator")) {
        const std::int64_t seed = std::stoll(expected.at("seed").get<std::string>());
        // The second argument sets how many draws are already used. The copy starts from the same
        // state, so both lists of expected values begin at the same draw.
        ny_Random outputs(seed, expected.at("used")), range = outputs;
        for (const json& output : expected.at("next_outputs")) EXPECT_EQ(outputs.__temper(), output);
        for (const json& value : expected.at("next_range_ints")) EXPECT_EQ(range.RangeInt(0, 6), value);
    }
}

TEST(BoardCases, EveryFigure) {
    const json cases = load_cases();
    for (const json& test : cases.at("cases")) {
        SCOPED_TRACE(test.at("id").get<std::string>());
        board board = read_board(test.at("board"));
        const json& expected = test.at("expected");
        // A case without moves tests only the search for a movable cell, so it needs no seed.
        if (!test.contains("moves")) {
            EXPECT_EQ(movable_cell(board), expected.at("movable_cell"));
            continue;
        }
        ny_Random random(std::stoll(test.at("seed").get<std::string>()), test.at("used"));
        drawn_tiles drawn(random);
        queued_tiles queued(board);
        // The cast gives both branches a common type; two unrelated derived types would not
        // compile. Refills from queues use no draws, while drawn tiles come from the same
        // generator as the plan.
        tile_source& source = test.contains("queues") ? static_cast<tile_source&>(queued) : drawn;
        fill_queues(board, test.value("queues", json::array()));
        json moves = json::array();
        // The moves share one board and one generator, so a single draw too many also shifts the
        // figures of later moves.
        for (const json& move : test.at("moves")) {
            moves.push_back(play(board, random, source, test.at("mover_colour"), move));
        }
        // Elements of a braced list are evaluated from left to right, so the count is read before
        // the next output is drawn.
        const json result = {{"moves", moves},
                             {"draw_count_after", random.count()},
                             {"next_output", random.__temper()},
                             {"movable_cell_after", movable_cell(board)}};
        // The message is a JSON patch from expected to result, which shows only the figures that
        // differ.
        EXPECT_TRUE(result == expected) << json::diff(expected, result).dump(1);
    }
}

}  // namespace
}  // namespace Game
