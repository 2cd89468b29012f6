// Two uses of each prop whose every figure was worked out by independent programs.
#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "board/records/prop_record.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

using nlohmann::json;

json cells_json(cells list) {
    json result = json::array();
    for (cell c : list) result.push_back({c.x, c.y});
    return result;
}

// Each record is [PosX, PosY, BlockKind, BlockFinct, TmpBlockFinct]; null or nothing stands for any value.
bool names(const VexMatch3::BlockInfo& block, const json& wanted) {
    // The order must match the records in the file. Only as many fields are compared as the record
    // has, so a record of two checks the position alone.
    const int fields[] = {block.pos_x(), block.pos_y(), block.block_kind(), block.block_finct(),
                          block.tmp_block_finct()};
    for (size_t i = 0; i < wanted.size(); ++i) {
        if (!wanted[i].is_null() && wanted[i] != fields[i]) return false;
    }
    return true;
}

void expect_list(const block_list& blocks, const json& wanted) {
    // Ends only this function, before a list of another length could be indexed past its end; the
    // caller goes on.
    ASSERT_EQ(blocks.size(), wanted.size());
    size_t i = 0;
    for (const VexMatch3::BlockInfo& block : blocks) {
        EXPECT_TRUE(names(block, wanted[i])) << i << ": " << block.ShortDebugString() << " is not " << wanted[i];
        ++i;
    }
}

json changes_json(const prop_play& play) {
    json result = json::array();
    for (const auto& [at, face] : play.changes) {
        // A face is written as its function followed by its kind, so function 2 and kind 3 give
        // 23.
        result.push_back({at.x, at.y, std::to_string(face.fun) + std::to_string(face.kind)});
    }
    // Sorted because the order of the changes carries no meaning; without it equal plays could
    // compare as different.
    std::sort(result.begin(), result.end());
    return result;
}

// Plays one stage. Another board follows step by step, as the clients of the others do.
result_list expect_steps(board& played, ny_Random& random, const prop_play& play, move_state& move,
                         const json& wanted) {
    // Built from text before anything is resolved, so the follower shares no tiles with the played
    // board, which resolve takes through all its steps at once.
    board followed = read_board(board_text(played));
    apply(followed, play);
    // Emptied so that refills can come only from the new tiles each step reports.
    followed.Stars_7xN = {};
    const std::vector<step> steps = resolve(played, random, play, move);
    EXPECT_EQ(steps.size(), wanted.size());
    result_list results;
    for (size_t i = 0; i < steps.size(); ++i) {
        const step_plan& plan = steps[i].plan;
        // The follower draws nothing. It gets the step's specials and queues its new tiles by
        // column, in their reported order, before it clears and falls; queued tiles are handed out
        // first to last.
        for (const new_special& special : plan.specials) followed.GetStar(special.at)->ChangeFun(special.fun);
        for (const new_star& star : steps[i].fall.new_tiles) {
            followed.Stars_7xN.at(star.at.x).push_back(std::make_shared<game_star>(star.at, star.kind));
        }
        clear_step(followed, plan);
        queued_tiles tiles(followed);
        fall_step(followed, plan, tiles);
        // This compares the follower's board, so a step that leaves out something a client needs
        // shows up here.
        EXPECT_EQ(json(board_text(followed)), wanted[i]) << "step " << i;
        *results.Add() = result_of(steps[i]);
    }
    return results;
}

// What others are told is what the user has played.
void expect_read(const VexMatch3::UsePropsRsp& reply, const prop_play& play, const board& before) {
    const auto result = result_of(reply);
    // Both ASSERTs stop before an empty optional is read.
    ASSERT_TRUE(result);
    // The reply is read against the board as it was before the prop, since that is what the others
    // still have at that moment.
    const auto read = play_of(reply, *result, before);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->aims, play.aims);
    EXPECT_EQ(read->colour, play.colour);
    EXPECT_EQ(read->swaps, play.swaps);
    EXPECT_EQ(changes_json(*read), changes_json(play));
    EXPECT_EQ(read->row.size(), play.row.size());
}

// Takes one case through a whole use: choose, reply, play the steps, perhaps a second stage, write
// the result and read it back. Board and generator run through all of it, so the order of the
// calls is part of what is tested. Figures that a case does not list are not checked.
void run(const json& test) {
    const json& expected = test.at("expected");
    const prop_row& prop = *find_prop(test.at("prop"));
    board board = read_board(test.at("board"));
    ny_Random random(std::stoll(test.at("seed").get<std::string>()), test.at("used"));
    const json picked = test.value("picked", json::array({0, 0}));
    // A prop must ask for a cell exactly when the case names one; the default of (0, 0) only fills
    // the argument.
    EXPECT_EQ(prop.picks, test.contains("picked"));

    // Choosing may draw too, and those draws are counted apart from the ones of the steps.
    const int used = random.count();
    const prop_play play = prop.choose(board, random, {picked[0], picked[1]});
    EXPECT_EQ(random.count() - used, expected.at("draws").size());
    if (expected.contains("hit")) {
        EXPECT_EQ(cells_json(play.hit), expected.at("hit"));
    }
    if (expected.contains("tested")) {
        EXPECT_EQ(cells_json(play.moved), expected.at("tested"));
    }
    if (expected.contains("colour")) {
        EXPECT_EQ(play.colour, expected.at("colour"));
    }
    EXPECT_EQ(changes_json(play), expected.value("changed", json::array()));

    const Game::board before = read_board(test.at("board"));
    // Made before the steps are played, while the board still has the tiles that the prop is used
    // on.
    VexMatch3::UsePropsRsp reply = reply_of(play, board);
    if (expected.contains("BlackList")) {
        expect_list(reply.black_list(), expected.at("BlackList"));
    }
    if (expected.contains("PropsDestroyList")) {
        expect_list(reply.props_destroy_list(), expected.at("PropsDestroyList"));
    }

    // One state serves both stages, so the points compared at the end are their sum.
    move_state move{.play_type = play_type::prop};
    prop_result result{.player = {}, .steps = expect_steps(board, random, play, move, expected.at("steps"))};
    if (expected.contains("second_stage")) {
        const json& second = expected.at("second_stage");
        // Drawn only after the first stage is over, as it picks from the board which that stage
        // left and continues its draws.
        const auto special = draw_special(board, random);
        ASSERT_TRUE(special);
        EXPECT_EQ(cells_json(special->hit), json::array({second.at("special")}));
        result.special = special->hit.first();
        result.special_steps = expect_steps(board, random, *special, move, second.at("steps"));
    }
    // Adds the steps of both stages to the reply, which has to be complete before it is read back.
    write(reply, result);
    expect_read(reply, play, before);
    if (expected.contains("board")) {
        EXPECT_EQ(json(board_text(board)), expected.at("board"));
    }
    EXPECT_EQ(move.all_socre, expected.at("points"));
    EXPECT_EQ(random.count(), expected.at("draw_count_after"));
    // The board was compared above with its temporary functions still in place; from here on it
    // must look as it does on the next turn.
    reset_temp(board);
    if (expected.contains("next_turn")) {
        EXPECT_EQ(json(board_text(board)), expected.at("next_turn"));
    }
}

TEST(PropCases, EveryFigure) {
    std::ifstream file(TEST_DATA "/prop_cases.json");
    const json cases = json::parse(file);
    for (const json& test : cases.at("cases")) {
        SCOPED_TRACE(test.at("id").get<std::string>());
        // Entries without a board have nothing to play and are passed over.
        if (test.contains("board")) run(test);
    }
}

}  // namespace
}  // namespace Game
