/*
 * Checks the client's session code by playing it against a Duel, which stands for the other side.
 * Most tests start from the Session fixture, on the local player's turn. They then change the
 * session's static state directly or pass messages to GameSrvMessage, let frames go by, and look
 * at the board, the sent requests and the number of entries into the room. A rise in that number
 * shows that the client gave up its own board and asked for the match anew. Since much of the
 * state is static, cases that run in a loop put back what they have changed.
 */
#include <numeric>

#include "board/records/block_info.h"
#include "board/rules/moves.h"
#include "board/session/board_points.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_swaper.h"
#include "board/session/game_timer.h"
#include "board/session/game_tips.h"
#include "board/session/gskill_hammer.h"
#include "board/session/msg_queue.h"
#include "board/session/rewards.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "tests/board/duel.h"
#include "tests/support/boards.h"
#include "tests/support/log_lines.h"

using nyFramework::ny_update;

namespace Game {
namespace {

using Numbers = std::vector<std::int64_t>;

// The match is built, the own turn runs and nothing is under way; time stands still unless a test moves it.
class Session : public testing::Test {
  protected:
    Session() {
        duel.run(8);
        EXPECT_TRUE(GamePart::CanPlay());
        // Drops the requests sent so far, so a test sees only what it caused itself and may expect
        // an empty list.
        duel.sent.clear();
    }

    // Runs whole frames until their sum reaches the given seconds, so step(Duel::frame) is exactly
    // one frame and other spans may end slightly late. It drives ny_update directly, without
    // Duel::step.
    static void step(float seconds) {
        for (float passed = 0; passed < seconds; passed += Duel::frame) ny_update::Step(Duel::frame);
    }
    // A step as the server tells it; playedOf builds the client's record of the same clearing, so
    // a test can set the two against each other.
    static VexMatch3::BlockMatchResult stepOf(std::initializer_list<cell> cleared) {
        VexMatch3::BlockMatchResult result;
        for (cell c : cleared) *result.add_clear_black() = block_at(c);
        return result;
    }
    static gResultInfo_destroy playedOf(std::initializer_list<cell> cleared) {
        gResultInfo_destroy played;
        for (cell c : cleared) played.add_destroy(game_star(c, BkRed));
        return played;
    }
    static result_list listOf(std::initializer_list<VexMatch3::BlockMatchResult> steps) {
        return {steps.begin(), steps.end()};
    }
    // The entry that built the match is left out, so 0 means that the client has kept its board
    // since the fixture was ready.
    int entered() const { return duel.entered_count - 1; }

    Duel duel{1, {}};
};

// The local player comes first and his partner, two places on in the server's list, second. The
// opponents follow: 1 and 3 for an even own place, 2 and 0 for an odd one. A colour is the place
// in the server's list plus one, whatever the seat: own place 1 gives seats 1, 3, 2, 0 and colours
// 2, 4, 3, 1.
TEST_F(Session, SeatsPartnersTogetherAndKeepsColours) {
    struct Case {
        int players, own;
        Numbers seats, colours;
    };
    const Case cases[] = {
        {4, 0, {0, 2, 1, 3}, {1, 3, 2, 4}},
        {4, 1, {1, 3, 2, 0}, {2, 4, 3, 1}},
        {4, 2, {2, 0, 1, 3}, {3, 1, 2, 4}},
        {4, 3, {3, 1, 2, 0}, {4, 2, 3, 1}},
        {2, 0, {0, 1}, {1, 2}},
        {2, 1, {1, 0}, {2, 1}},
        {2, -1, {0, 1}, {1, 2}},
    };
    for (const Case& c : cases) {
        google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo> players;
        for (int i = 0; i < c.players; ++i) {
            // Places serve as uids except for the local player's, which is turned back into his
            // place below. With own = -1 nobody has own_uid, and the server's order stays.
            players.Add()->mutable_usr_basic_info()->set_uid(i == c.own ? Duel::own_uid : i);
        }
        GamePart::InitPlayer(players);
        Numbers seats, colours;
        for (const VexMatch3::PlayerInfo& player : GamePart::player_list) {
            const std::int64_t uid = player.usr_basic_info().uid();
            seats.push_back(uid == Duel::own_uid ? c.own : uid);
            colours.push_back(GamePart::UserKind(uid));
        }
        EXPECT_EQ(seats, c.seats);
        EXPECT_EQ(colours, c.colours);
        // Only a match of four has partners; with two players the lookup gives null.
        EXPECT_EQ(GamePart::GetTeamerInfo(Duel::own_uid), c.players == 4 ? &GamePart::player_list[1] : nullptr);
    }
}

TEST_F(Session, RefusesToPlayForTheFirstReasonThatHolds) {
    // From the last reason to the first: each one hides those behind it.
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"等待服务器返回", [] { GamePart::wait = true; }},
        {"玩家步数用完了", [] { GamePart::player_list[0].set_remain_play_times(0); }},
        {"不是你的回合", [] { GamePart::Round_Uid = 5; }},
        {"正在切换", [] { game_swaper::Swaping = true; }},
        {"回合结束", [] { game_timer::round_time = 0; }},
        {"正在消除", [] { test_logic::is_checking = true; }},
        {"未初始化", [] { GamePart::isINIT = false; }},
    };
    LogLines log;
    for (const auto& [text, arrange] : reasons) {
        // Nothing is undone between the rounds. By the last one all seven reasons hold together,
        // and still just one line may be logged.
        arrange();
        log.clear();
        EXPECT_FALSE(GamePart::CanPlay());
        ASSERT_EQ(log.lines().size(), 1u) << text;
        EXPECT_EQ(log.lines()[0].text, text);
    }
    // The tutorial overrules all seven reasons, which still hold here.
    duel.in_tutorial = true;
    EXPECT_TRUE(GamePart::CanPlay());
    duel.in_tutorial = false;
    game_swaper::Swaping = false;
}

// AddResult records what the client cleared, Finish closes that record, and CheckResult brings the
// server's steps. The two are compared once both are complete, in whichever order they arrive; a
// difference or a missing answer leads to one new entry.
TEST_F(Session, ComparesTheOwnMoveWithTheServers) {
    using Check = GamePart_Result_destroy;
    const auto played = playedOf({{0, 0}, {1, 0}, {2, 0}});
    // The same cells in another order, which must still count as equal.
    const auto same = stepOf({{2, 0}, {0, 0}, {1, 0}});
    const auto other = stepOf({{2, 0}, {0, 0}, {1, 1}});
    auto special = same;
    *special.add_special_black() = block_at({3, 3});
    struct Case {
        const char* name;
        std::function<void()> run;
        int entered;
        bool waiting;
    };
    const Case cases[] = {
        {"same cells", [&] { Check::AddResult(played), Check::Finish(), Check::CheckResult(listOf({same})); }, 0,
         false},
        {"the answer first", [&] { Check::CheckResult(listOf({same})), Check::AddResult(played), Check::Finish(); }, 0,
         false},
        {"another cell", [&] { Check::AddResult(played), Check::Finish(), Check::CheckResult(listOf({other})); }, 1,
         true},
        {"a special more", [&] { Check::AddResult(played), Check::Finish(), Check::CheckResult(listOf({special})); }, 1,
         true},
        {"a step more",
         [&] {
             // One step was played and two are told, so the lists differ in length although each
             // told step fits.
             Check::AddResult(played), Check::Finish(), Check::CheckResult(listOf({same, same}));
         },
         1, true},
        {"no answer", [&] { Check::AddResult(played), Check::Finish(), step(2.1f); }, 1, true},
        {"nothing played, nothing told", [&] { Check::Finish(), Check::CheckResult(listOf({})); }, 0, false},
        {"nothing played, an empty step", [&] { Check::Finish(), Check::CheckResult(listOf({stepOf({})})); }, 0, false},
        {"nothing played, but told", [&] { Check::Finish(), Check::CheckResult(listOf({same})); }, 1, false},
        {"still playing", [&] { Check::AddResult(played), Check::CheckResult(listOf({same})), step(10); }, 0, true},
    };
    for (const Case& c : cases) {
        // The count runs on through all cases, so each one is judged by its own increase.
        const int before = entered();
        c.run();
        step(3);  // once is enough, however long the answer takes
        EXPECT_EQ(entered() - before, c.entered) << c.name;
        EXPECT_EQ(Check::isWaiting(), c.waiting) << c.name;
        // Several cases end still waiting, and their record would otherwise be compared with the
        // next case's answer.
        Check::Clear();
    }
}

TEST_F(Session, RobotsHearOfBigMovesAndOfTheLastOnes) {
    constexpr std::int64_t own = Duel::own_uid, robot = own + 2;
    // Starts the clearing directly from a set of cells, so no swap or match is needed to make a
    // move of a chosen size.
    const auto ownMove = [](cells cleared) {
        GamePart::LOGIC.reset_logic(play_type::normal);
        GamePart::LOGIC.queue_destroy = cleared;
        GamePart::LOGIC.runDestroy();
    };
    // Plays the robot's move as the server would tell it. Each cleared cell gets a new red tile in
    // the same step, so no gap stays open.
    const auto robotsMove = [](cells cleared) {
        VexMatch3::BlockMatchResult step;
        for (cell c : cleared) {
            *step.add_clear_black() = block_at(c);
            *step.add_new_black() = block_of(c, {.kind = BkRed});
        }
        game_logic_server::Init(*GamePart::GetPlayerInfo(robot), play_type::normal);
        game_logic_server::Play(listOf({step}));
    };
    using Remarks = decltype(duel.remarks);
    struct Case {
        std::function<void()> move;
        int round, left;
        Remarks heard;
    };
    // Clearing the whole board is remarked on as big. The robot's own move becomes "last" instead
    // when the final round leaves no moves, while the local player's stays "big" there. A single
    // cleared tile is passed over in silence.
    const Case cases[] = {
        {[&] { ownMove(cells::all()); }, 1, 1, {{own, "big"}}},
        {[&] { ownMove(cells::all()); }, rounds_a_match, 0, {{own, "big"}}},
        {[&] { robotsMove(cells::all()); }, 1, 0, {{robot, "big"}}},
        {[&] { robotsMove(cells::all()); }, rounds_a_match, 0, {{robot, "last"}}},
        {[&] {
             robotsMove({{0, 0}});
         },
         1,
         0,
         {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        GamePart::Round = c.round;
        for (VexMatch3::PlayerInfo& player : GamePart::player_list) player.set_remain_play_times(c.left);
        duel.remarks.clear();
        c.move();
        // Waits for the clearing to come to rest; the limit lets a board that never rests fail the
        // test instead of hanging it.
        for (int i = 0; i < 10000 && test_logic::is_checking; ++i) ny_update::Step(Duel::frame);
        EXPECT_EQ(duel.remarks, c.heard);
        GamePart::LOGIC.Clear();
    }
}

TEST_F(Session, MessagesRunInTheirOrderWhenTheBoardIsReady) {
    bool ready = false;
    std::string order;
    const auto add = [&](char name) {
        GamePart_MsgQueue::AddMsg(
            nullptr, [&] { return ready; }, [&order, name] { order += name; });
    };
    add('a');
    add('b');
    add('c');
    step(Duel::frame);
    EXPECT_EQ(order, "");
    ready = true;
    // A frame runs one message even when more are ready: a now, then b and c in the two frames
    // that follow.
    step(Duel::frame);
    EXPECT_EQ(order, "a");
    step(2 * Duel::frame);
    // With an empty queue and a ready board the message runs inside AddMsg, so no further frame is
    // needed.
    add('d');
    EXPECT_EQ(order, "abcd");
}

TEST_F(Session, EntersAgainWhenMessagesPileUpOrStandStill) {
    const auto add = [] {
        GamePart_MsgQueue::AddMsg(
            nullptr, [] { return false; }, [] {});
    };
    add();
    // A message that never becomes ready is borne for 24 seconds; by 31 the client has entered
    // again.
    step(24);
    EXPECT_EQ(entered(), 0);
    step(7);
    EXPECT_EQ(entered(), 1);
    // Three waiting messages are borne, and the fourth brings an entry at once, without any time
    // passing.
    for (int i = 0; i < 3; ++i) add();
    EXPECT_EQ(entered(), 1);
    add();
    EXPECT_EQ(entered(), 2);
}

TEST_F(Session, DragsChooseTheNeighbour) {
    // Pairs of specials always swap, so the second tile tells the direction.
    const auto dragged = [&](std::vector<drag> steps) {
        // Gives all tiles the same special and clears the mark that a swap leaves on its second
        // tile, which is how the target is found below.
        for (cell c : cells::all()) GamePart::board.GetStar(c)->SetFun2(BfHorizontal, BfNormal);
        game_swaper::Start(GamePart::GetStar(3, 3));
        for (drag step : steps) game_swaper::Move(step);
        // Stays at the starting tile when the drag was too short to swap anything.
        cell result{3, 3};
        for (cell c : cells::all()) {
            if (GamePart::board.GetStar(c)->fun2 != BfNormal) result = c;
        }
        // A swap that went through leaves the session waiting and may have used up moves. Either
        // would make CanPlay refuse the next drag, so all of it is put back.
        game_swaper::Cancel();
        GamePart::LOGIC.Clear();
        GamePart::wait = false;
        GamePart::player_list[0].set_remain_play_times(2);
        return result;
    };
    // A drag counts along one axis only: 21 is enough, while 15 on both axes is not, although the
    // diagonal is longer than 21.
    EXPECT_EQ(dragged({{21, 5}}), (cell{4, 3}));
    EXPECT_EQ(dragged({{15, 15}}), (cell{3, 3}));
    // With equal parts the vertical one wins, and a positive y leads to the row above.
    EXPECT_EQ(dragged({{-30, 30}}), (cell{3, 4}));
    // Short moves add up: -15 and -6 make -21, which is far enough.
    EXPECT_EQ(dragged({{-15, 0}, {-6, 0}}), (cell{2, 3}));
    EXPECT_EQ(dragged({{0, -20.5f}}), (cell{3, 2}));
}

TEST_F(Session, ASwipeOffTheBoardDoesNotSpoilTheNext) {
    for (cell c : cells::all()) GamePart::board.GetStar(c)->SetFun2(BfHorizontal, BfNormal);
    // Column 6 is the last one, so a swipe to the right has no neighbour to swap with. The swipe
    // must end there, or the next Start would find it still open.
    game_swaper::Start(GamePart::GetStar(6, 3));
    game_swaper::Move({30, 0});
    EXPECT_FALSE(game_swaper::Swaping);
    game_swaper::Start(GamePart::GetStar(2, 3));
    game_swaper::Move({30, 0});
    EXPECT_TRUE(game_swaper::Swaping);
}

TEST_F(Session, ARefusedSwapLeavesEverythingAsItWas) {
    // This board has no move, so whichever neighbour is chosen, the swap cannot make a match.
    GamePart::board = quiet_board();
    const auto before = board_text(GamePart::board);
    game_swaper::Start(GamePart::GetStar(3, 3));
    game_swaper::Move({30, 0});
    EXPECT_TRUE(game_swaper::Swaping);
    // Long enough for the tiles to go over and come back. The server is never told of such a swap,
    // so the list of requests stays empty.
    step(0.45f);
    EXPECT_TRUE(GamePart::CanPlay());
    EXPECT_EQ(board_text(GamePart::board), before);
    EXPECT_TRUE(duel.sent.empty());
}

TEST_F(Session, HintsAfterAWhileWithoutAnAction) {
    step(2);
    EXPECT_EQ(duel.hints, 1);
    // Neither this call nor the use of a skill, each followed by two more seconds, brings a second
    // hint.
    game_tips::CheckBast();
    step(2);
    GamePart::UseSkill(GameCommon::SkSwap);
    step(2);
    EXPECT_EQ(duel.hints, 1);
}

TEST_F(Session, AHammerOnABusyBoardIsSentAndThenSetRight) {
    test_logic::is_checking = true;
    int used = 0;
    gSkill_hammer::Show([&] { ++used; });
    // A tap beside the board neither uses the hammer nor closes the selection. The first tap on a
    // tile does both, so the one after it sends nothing.
    gSkill_hammer::on_down({7, 0});
    EXPECT_EQ(used, 0);
    gSkill_hammer::on_down({3, 3});
    gSkill_hammer::on_down({3, 4});
    EXPECT_EQ(used, 1);
    EXPECT_EQ(duel.sent, std::vector{GameCommon::MsUseSkillReq});
    test_logic::is_checking = false;
    duel.run(1);
    EXPECT_EQ(entered(), 1);
    EXPECT_EQ(duel.difference(), "");
}

TEST_F(Session, AMoveOnABoardThatIsGoneIsSetRightAtOnce) {
    auto reply = std::make_shared<VexMatch3::BlockChangeRsp>();
    // The reply names the local player, but this client has played nothing that could match its
    // three cells. It therefore enters again at once, before any frame has run.
    reply->mutable_cur_player()->mutable_usr_basic_info()->set_uid(Duel::own_uid);
    *reply->add_block_match_result_list() = stepOf({{0, 0}, {1, 0}, {2, 0}});
    GamePart::GameSrvMessage(GameCommon::MsBlockMoveRsp, reply, 0);
    EXPECT_EQ(entered(), 1);
    duel.run(1);
    EXPECT_TRUE(GamePart::CanPlay());
}

TEST_F(Session, TheServerMixesABoardWithoutAMove) {
    const board stuck = quiet_board();
    for (cell c : cells::all()) {
        // Both sides get the same tiles, so the server finds no move either and the boards still
        // agree.
        GamePart::board.GetStar(c)->kind = duel.match().board().GetStar(c)->kind = stuck.GetStar(c)->kind;
    }
    // Compared at the end: an unchanged count shows that the new tiles came from the server and
    // not from the client's own generator.
    const int draws = ny_Random::gameRandom.count();
    int blows = 0;
    gSkill_hammer::Show([&] {
        ++blows;
        seat::SetSkill(Duel::own_uid, GameCommon::SkHammer, false);
    });
    EXPECT_FALSE(GamePart::CheckCanMove());
    // The answer comes while something still moves.
    test_logic::is_checking = true;
    ny_update::doLater(
        "busy", [] { test_logic::is_checking = false; }, .5f);
    for (int i = 0; i < 40 && !GamePart::CanPlay(); ++i) {
        // Taps before every step while the answer is awaited. The hammer stays selected but must
        // not strike until the mixed board is there; the same tap after the loop then counts.
        gSkill_hammer::on_down({3, 3});
        duel.step();
    }
    EXPECT_EQ(blows, 0) << "an impatient player must not hit a tile that he has never seen";
    EXPECT_TRUE(check_can_move(GamePart::board));
    EXPECT_EQ(duel.difference(), "");
    EXPECT_EQ(ny_Random::gameRandom.count(), draws);
    gSkill_hammer::on_down({3, 3});
    duel.run(5);
    EXPECT_EQ(blows, 1);
    EXPECT_EQ(duel.difference(), "");
    EXPECT_EQ(entered(), 0);
}

TEST_F(Session, WhateverBecomesOfTheWishToMixThePlayerGoesOn) {
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"there is a move, says the server", [] {}},
        {"refused", [] { GamePart::GameSrvMessage(GameCommon::MsCheckDeadlockRsp, nullptr, 1); }},
        {"lost with the line, and the match is entered again",
         [&] {
             // The request has already gone out, so it is the answer that gets lost. The player
             // stays locked until the match is entered again.
             duel.deaf = true;
             duel.run(1);
             EXPECT_FALSE(GamePart::CanPlay());
             duel.deaf = false;
             GamePart::EnterRoom();
         }},
    };
    for (const auto& [name, end] : ends) {
        // Only the client's board is replaced; the duel's own board keeps its tiles, which is why
        // the server can answer that there is a move.
        GamePart::board = quiet_board();
        EXPECT_FALSE(GamePart::CheckCanMove()) << name;
        EXPECT_FALSE(GamePart::CanPlay()) << name;
        end();
        duel.run(1);
        EXPECT_TRUE(GamePart::CanPlay()) << name;
    }
}

TEST_F(Session, NothingRevivesAMatchThatIsOver) {
    // The room goes away while this entry is still under way, so its answer must not bring the
    // match back. It is also the single entry counted at the end.
    GamePart::EnterRoom();
    duel.room = false;
    GamePart::isINIT = false;
    duel.run(0.3f);
    EXPECT_FALSE(GamePart::isINIT);
    EXPECT_EQ(duel.refused_count, 0);
    // One more than the four waiting messages that make a running match enter again.
    for (int i = 0; i < 5; ++i) {
        GamePart::GameSrvMessage(GameCommon::MsTurnPlayBrd, std::make_shared<VexMatch3::Match3Context>(), 0);
    }
    GamePart::GameSrvMessage(GameCommon::MsBlockMoveRsp, nullptr, CommonRsp::CommonErrorNotInRoom);
    EXPECT_EQ(entered(), 1);
    duel.room = true;
}

TEST_F(Session, OfAFinishedMatchOnlyItsResultIsStillToCome) {
    const auto tiles = board_text(GamePart::board);
    int looks = 0;
    const auto waits = [&] {
        // This message is never ready; it only counts how often the queue asks. AddMsg may ask at
        // once, so the count restarts before the second of frames that shows whether the queue
        // still runs.
        GamePart_MsgQueue::AddMsg(
            nullptr, [&] { return ++looks == 0; }, [] {});
        looks = 0;
        step(1);
        return looks > 0;
    };
    VexMatch3::GameOverRsp result;
    result.add_rank_reward();
    GamePart::endMatch(result);
    ASSERT_FALSE(duel.room);
    duel.in_tutorial = true;
    GamePart::ClearGame();
    EXPECT_TRUE(waits()) << "the tutorial never has a room";
    duel.in_tutorial = false;
    GamePart::ClearGame();
    const float clock = game_timer::round_time;
    EXPECT_FALSE(waits());
    EXPECT_EQ(game_timer::round_time, clock);
    EXPECT_EQ(board_text(GamePart::board), tiles);
    // Four seconds have now passed since endMatch, and the result must have outlived both calls of
    // ClearGame.
    step(2);
    EXPECT_FALSE(duel.result.rank_reward().empty());
}

TEST_F(Session, EnergyOnItsWayIsLostWithTheMatch) {
    const auto energy = [] { return GamePart::player_list[0].props().energy_points(); };
    const int before = energy();
    const game_star star({0, 0}, BkRed);
    rewards::energy(star, Duel::own_uid);
    // The point is credited only when its flight ends, which this span covers. ClearGame cuts the
    // second flight short, so its point never arrives.
    step(1.35f);
    EXPECT_EQ(energy(), before + 1);
    rewards::energy(star, Duel::own_uid);
    GamePart::ClearGame();
    step(2);
    EXPECT_EQ(energy(), before + 1);
}

// Records whom the end of the match is shown for instead of drawing it; winner stays 0 when nobody
// is shown.
struct EndView : board_view {
    void PlayGameOver(const player& best) override { winner = best.usr_basic_info().uid(); }
    void PlayEnd(const player& one, bool won) override {
        if (won) happy.push_back(one.usr_basic_info().uid());
    }
    std::int64_t winner = 0;
    Numbers happy;
};

TEST(GameOver, ShowsTheLocalPlayerWheneverHeHasWon) {
    constexpr std::int64_t own = Duel::own_uid;
    constexpr auto won = VexMatch3::WsWon, lost = VexMatch3::WsLose, drawn = VexMatch3::WsDraw;
    struct Case {
        std::vector<std::pair<std::int64_t, VexMatch3::WonStatus>> ranks;
        std::int64_t winner;
        Numbers happy;  // in seat order
    };
    // Seated in the order own, 103, 102, 104.
    const Case cases[] = {
        {{{103, won}, {own, won}, {102, lost}, {104, lost}}, own, {own, 103}},
        {{{own, lost}, {102, lost}, {103, won}, {104, won}}, 103, {own, 103}},
        {{{own, lost}, {104, won}, {102, won}}, 104, {102, 104}},
        {{{102, drawn}, {own, drawn}}, own, {own, 103}},
        {{{102, drawn}}, 0, {}},
    };
    for (const Case& c : cases) {
        Duel duel(1, {.players = 4});
        duel.run(6);
        const auto view = std::make_shared<EndView>();
        GamePart::VIEW = view;
        auto result = std::make_shared<VexMatch3::GameOverRsp>();
        for (const auto& [uid, status] : c.ranks) {
            VexMatch3::PlayerInfo& player = *result->add_rank_reward()->mutable_player_info();
            player.mutable_usr_basic_info()->set_uid(uid);
            player.set_won_status(status);
        }
        GamePart::GameSrvMessage(GameCommon::MsGameOverBrd, result, 0);
        // The view has been told by now, but the result is handed on only after about three
        // seconds: not yet at 2.9, but by 3.9.
        duel.run(2.9f);
        EXPECT_EQ(view->winner, c.winner);
        EXPECT_EQ(view->happy, c.happy);
        EXPECT_TRUE(duel.result.rank_reward().empty());
        duel.run(1);
        EXPECT_FALSE(duel.result.rank_reward().empty());
    }
}

TEST(TurnClock, SpendsThePauseFirst) {
    Duel duel(1, {});
    game_timer::ResetTimer();
    game_timer::runTimer(9);
    game_timer::pause(2.5f);
    // Eight steps take 2.4 of the 2.5 seconds of pause, so the clock still shows 9. The ninth uses
    // the last 0.1 and takes the other 0.2 from the clock, which gives 8.8.
    for (int i = 0; i < 8; ++i) ny_update::Step(0.3f);
    EXPECT_FLOAT_EQ(game_timer::round_time, 9);
    ny_update::Step(0.3f);
    EXPECT_NEAR(game_timer::round_time, 8.8f, 1e-4);
}

TEST(BoardPoints, AFingerMayMissTheBoardByAlmostACell) {
    constexpr float screen = 1334;
    // Shifts y so that both coordinates count from the board's lower left corner.
    const auto touched = [](float x, float y) { return touched_cell({x, screen / 2 - 375 + y}, screen, 0); };
    EXPECT_EQ(touched(1, 1), (cell{0, 0}));
    // The results fit cells of 104 units with the fraction cut towards zero: -103 still gives 0,
    // while -104 gives -1. There is no such slack at the far edge, where 727 is cell 6 and 728 is
    // already 7.
    EXPECT_EQ(touched(-103, -103), (cell{0, 0}));
    EXPECT_EQ(touched(0, -104), (cell{0, -1}));
    EXPECT_EQ(touched(727, 727), (cell{6, 6}));
    EXPECT_EQ(touched(728, 0), (cell{7, 0}));
    EXPECT_EQ(posToPoint({6, 7}), (board_point{312, 413}));
}

}  // namespace
}  // namespace Game
