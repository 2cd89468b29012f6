// What the session makes of single messages, whenever they come.
#include "board/records/block_info.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_timer.h"
#include "board/session/gskill_hammer.h"
#include "board/session/test_logic.h"
#include "tests/board/duel.h"
#include "tests/support/boards.h"
#include "tests/support/log_lines.h"

using nyFramework::ny_update;

namespace Game {
namespace {

// Seat 1 in a duel with the client in seat 0.
constexpr std::int64_t rival = Duel::own_uid + 2;

// Writes down what the session asks the view to show, so tests can count banners without any
// drawing.
struct Watch : board_view {
    void PlayGameStart(float) override { ++starts; }
    void PlayExtraMove(cell) override { ++extra_moves; }
    void PlayCheer(int step) override { cheers.push_back(step); }
    void PlayTimer() override { ++turns; }
    void ShowHammer(bool armed) override { aims = armed; }
    void HideHammer() override { aims = false; }
    void PlayHammer(cell at, std::int64_t) override { hammered.push_back(at); }

    bool aims = false;
    int starts = 0, extra_moves = 0, turns = 0;
    std::vector<int> cheers;
    std::vector<cell> hammered;
};

// The session's own time only: the server says what a test lets it say.
class Messages : public testing::Test {
  protected:
    Messages() {
        // Eight seconds are enough to enter and get through the opening. The view is set
        // afterwards, so what was shown until then isn't counted.
        duel.run(8);
        EXPECT_TRUE(GamePart::CanPlay());
        GamePart::VIEW = view;
    }

    static void step(float seconds) {
        // Moves the client's frames and not Duel::step: the match doesn't tick and no letter is
        // delivered, so nothing but hear brings messages.
        for (float passed = 0; passed < seconds; passed += Duel::frame) ny_update::Step(Duel::frame);
    }
    static void hear(GameCommon::Match3SEL cmd, const google::protobuf::Message& body) {
        // The session takes a shared pointer to a constant message, so the body is copied into one
        // of its own type. The cast is needed to fill the fresh copy, which nobody else holds yet.
        const GamePart::Message copy(body.New());
        const_cast<google::protobuf::Message&>(*copy).CopyFrom(body);
        // Straight into the session, without queue or latency, and with code 0 for success.
        GamePart::GameSrvMessage(cmd, copy, 0);
    }
    static VexMatch3::Match3Context turnOf(std::int64_t uid, std::int64_t seed, int used) {
        VexMatch3::Match3Context context;
        context.set_current_uid(uid);
        context.set_current_seed(seed);
        context.set_usage_count(used);
        context.set_rounds(2);
        context.set_countdown_tms(20000);
        return context;
    }
    static VexMatch3::PlayerInfo playerOf(std::int64_t uid) {
        VexMatch3::PlayerInfo player;
        player.mutable_usr_basic_info()->set_uid(uid);
        return player;
    }

    Duel duel{1, {}};
    std::shared_ptr<Watch> view = std::make_shared<Watch>();
};

TEST_F(Messages, ATurnsClockStartsAtOnceAndTheTurnWhenTheBoardIsIdle) {
    // Stands for a cascade that is still running, without playing one.
    test_logic::is_checking = true;
    hear(GameCommon::MsTurnPlayBrd, turnOf(rival, 77, 5));
    // The countdown of 20000 ms less one second.
    EXPECT_FLOAT_EQ(game_timer::round_time, 19);
    EXPECT_EQ(GamePart::Round_Uid, Duel::own_uid);
    step(1);
    EXPECT_EQ(GamePart::Round_Uid, Duel::own_uid);
    test_logic::is_checking = false;
    // One frame after the board falls idle is enough for the waiting turn to begin, with the
    // mover, the seed and the count of draws from the message.
    step(Duel::frame);
    EXPECT_EQ(GamePart::Round_Uid, rival);
    EXPECT_EQ(GamePart::player_list[0].remain_play_times(), 0);
    EXPECT_EQ(ny_Random::gameRandom.Sead(), 77);
    EXPECT_EQ(ny_Random::gameRandom.count(), 5);
}

TEST_F(Messages, ATurnOfTheSamePlayerLeavesHisMoves) {
    hear(GameCommon::MsTurnPlayBrd, turnOf(Duel::own_uid, 77, 5));
    // The same message for the other player takes the own moves down to 0; here they stay at 2.
    EXPECT_EQ(GamePart::player_list[0].remain_play_times(), 2);
}

TEST_F(Messages, ARoundHoldsTheBoardWhileItIsAnnounced) {
    LogLines log;
    hear(GameCommon::MsRoundStartBrd, turnOf(Duel::own_uid, 77, 5));
    EXPECT_EQ(log.count("切换回合: 2"), 1);
    EXPECT_EQ(log.count("切换玩家: 2"), 1);
    // The two checks enclose the hold: the board is still busy just before three seconds and free
    // just after.
    step(2.9f);
    EXPECT_TRUE(game_logic2::checking());
    step(0.2f);
    EXPECT_FALSE(game_logic2::checking());
}

TEST_F(Messages, AnErrorEntersTheRoomAgain) {
    const int before = duel.entered_count;
    // Entering starts within the call itself, so no frame is needed before the check.
    GamePart::GameSrvMessage(GameCommon::MsBlockMoveRsp, nullptr, CommonRsp::CommonErrorWrongAction);
    EXPECT_EQ(duel.entered_count, before + 1);
}

// The rival may leave at any time, even between a turn's banner and its start or while a swap is on its way.
TEST_F(Messages, NothingGoesOnWhenTheMatchIsOver) {
    // A swap that has been played out but gets no answer, and a hammer that is being aimed: both
    // are open when the match ends.
    gResultInfo_destroy played;
    played.add_destroy(game_star({0, 0}, BkRed));
    GamePart_Result_destroy::AddResult(played);
    GamePart_Result_destroy::Finish();
    gSkill_hammer::Show([] {});
    EXPECT_TRUE(view->aims);
    hear(GameCommon::MsGameOverBrd, VexMatch3::GameOverRsp());
    EXPECT_FALSE(GamePart::isINIT);
    EXPECT_FALSE(view->aims);
    const int before = duel.entered_count;
    // Time enough for anything left waiting to show itself. The missing answer must not lead to
    // another entering.
    step(4);
    EXPECT_EQ(duel.entered_count, before);
}

TEST_F(Messages, NoTurnBeginsWhenTheMatchIsOver) {
    hear(GameCommon::MsTurnPlayBrd, turnOf(Duel::own_uid, 77, 5));
    // The turn has been announced but hasn't begun, so the end must also drop what is already
    // waiting.
    step(1);
    hear(GameCommon::MsGameOverBrd, VexMatch3::GameOverRsp());
    step(4);
    EXPECT_EQ(view->turns, 0);
}

// Whoever comes late to a match from the matchmaking finds it running, and so does everybody who comes again.
TEST(Entering, OnlyAWholeFirstTurnIsOpenedWithTheStart) {
    // 25000 ms is the least that counts as a whole turn; one millisecond less and the match is
    // taken as running.
    for (const auto& [countdown, starts] : {std::pair{25000, 1}, {24999, 0}}) {
        const auto view = std::make_shared<Watch>();
        // Set before the Duel is made, whose constructor already enters the room.
        GamePart::VIEW = view;
        Duel duel(1, {});
        duel.countdown = countdown;
        duel.run(1);
        EXPECT_EQ(view->starts, starts);
        // With the start being shown, the session isn't ready after one second; without it, it is.
        EXPECT_EQ(GamePart::isINIT, starts == 0);
        duel.run(3);
        EXPECT_TRUE(GamePart::isINIT);
        // The countdown is the same as before, but take_new_match gives true just once, so the
        // start isn't shown again.
        GamePart::EnterRoom();
        duel.run(1);
        EXPECT_EQ(view->starts, starts);
        EXPECT_TRUE(GamePart::isINIT);
    }
}

VexMatch3::BlockInfo blockOf(cell at, int kind, BlockFunct fun = BfNormal) {
    // The session's enums and the protocol's are different types, hence the casts.
    VexMatch3::BlockInfo block = block_at(at);
    block.set_block_kind(static_cast<GameCommon::BlockKind>(kind));
    block.set_block_finct(static_cast<GameCommon::BlockFunct>(fun));
    return block;
}

// Two steps, each clears three tiles of row 0 and makes a special of the fourth.
result_list two_steps(BlockFunct first_cleared) {
    result_list steps;
    // The new tiles begin at row 9, above the board, and fall. The first step also names a cleared
    // tile at x -1, a cell that doesn't exist, which the replay has to bear.
    for (int i = 0; i < 2; ++i) {
        VexMatch3::BlockMatchResult& step = *steps.Add();
        for (int x = 0; x < 3; ++x) {
            *step.add_clear_black() = blockOf({x, 0}, BkRed, i == 0 && x == 0 ? first_cleared : BfNormal);
            *step.add_new_black() = blockOf({x, 9}, BkPurple);
        }
        *step.add_special_black() = blockOf({3, 0}, BkRed, BfHorizontal);
    }
    *steps[0].add_clear_black() = blockOf({-1, 7}, BkRed);
    *steps[0].add_new_black() = blockOf({7, 7}, BkRed);
    return steps;
}

TEST_F(Messages, AReplayCreditsTheMover) {
    struct Case {
        play_type type;
        int moves, energy, banners;
        std::vector<int> cheers;
    };
    // A prop's steps bring nothing but points.
    const Case cases[] = {{play_type::normal, 1, 5, 1, {1}}, {play_type::prop, 0, 0, 0, {1}}};
    for (const Case& c : cases) {
        hear(GameCommon::MsTurnPlayBrd, turnOf(rival, 77, 0));
        VexMatch3::PlayerInfo& player = *GamePart::GetPlayerInfo(rival);
        // Set after the turn's message, which may itself change the moves, so that all gains below
        // count from known values.
        player.set_remain_play_times(0);
        player.set_score(10);
        player.mutable_props()->set_energy_points(0);
        *view = Watch();
        GamePart::board = quiet_board();
        // The cleared tiles and the special's place get the mover's own kind.
        for (int x = 0; x < 4; ++x) GamePart::board.GetStar(x, 0)->kind = GamePart::UserKind(rival);

        game_timer::ResetTimer();
        game_logic_server::Init(playerOf(rival), c.type);
        game_logic_server::Play(two_steps(BkLightning));
        // The clock stands still for the replay, which is reckoned in advance from its steps.
        EXPECT_FLOAT_EQ(game_timer::pause_time, 2.6f);
        EXPECT_TRUE(test_logic::is_checking);
        step(5);
        EXPECT_FALSE(test_logic::is_checking);
        EXPECT_EQ(player.score(), 18);
        EXPECT_EQ(player.remain_play_times(), c.moves);
        EXPECT_EQ(view->extra_moves, c.banners);
        EXPECT_EQ(view->cheers, c.cheers);
        // Row 0 is cleared in columns 0 to 2, the tiles above move down by one, and the new one
        // ends in row 6, the top.
        for (int x = 0; x < 3; ++x) EXPECT_EQ(GamePart::board.GetStar(x, 6)->kind, BkPurple);
        EXPECT_EQ(GamePart::board.GetStar(3, 0)->fun, BfHorizontal);
        // A replay draws nothing: its new tiles come with the message. A draw here would put this
        // client's generator out of step with the server's.
        EXPECT_EQ(ny_Random::gameRandom.count(), 0);
        EXPECT_EQ(player.props().energy_points(), c.energy);
    }
}

TEST_F(Messages, AnotherPlayersHammerHitsTheFirstCellThatIsNamed) {
    VexMatch3::BlockChangeRsp change;
    *change.mutable_cur_player() = playerOf(rival);
    VexMatch3::BlockMatchResult& step_one = *change.add_block_match_result_list();
    *step_one.add_clear_black() = blockOf({5, 1}, BkRed);
    *step_one.add_new_black() = blockOf({5, 7}, BkPurple);
    VexMatch3::UseSkillRsp reply;
    reply.set_skill_kind(GameCommon::SkHammer);
    // The blow's outcome travels as bytes inside the answer, in the form of a swap's result.
    reply.set_data(change.SerializeAsString());
    // Without a cell of the board there is no blow to show, but still its result.
    const std::pair<std::vector<cell>, std::vector<cell>> cases[] = {
        {{{5, 1}, {0, 0}}, {{5, 1}}}, {{}, {}}, {{{9, 9}, {5, 1}}, {}}};
    // Of {5, 1} and {0, 0} the first is hit. With {9, 9} in front nothing is shown, though {5, 1}
    // follows: no search for a later cell that fits.
    for (const auto& [named, shown] : cases) {
        hear(GameCommon::MsTurnPlayBrd, turnOf(rival, 77, 0));
        view->hammered.clear();
        GamePart::board = quiet_board();
        // The answer is used again for each case, so the cells of the last one must go.
        reply.clear_block();
        for (cell c : named) *reply.add_block() = block_at(c);
        hear(GameCommon::MsUseSkillRsp, reply);
        step(4);
        EXPECT_EQ(view->hammered, shown);
        // Holds in all three cases: {5, 1} is cleared, rows 2 to 6 move down by one and the purple
        // tile takes row 6.
        EXPECT_EQ(GamePart::board.GetStar(5, 6)->kind, BkPurple);
        EXPECT_FALSE(test_logic::is_checking);
    }
}

}  // namespace
}  // namespace Game
