/*
 * Plays whole matches of a randomly moving player against robots, directly on the server's match
 * code, and compares how often he wins from league to league. The clock belongs to the test: each
 * move is followed by half a second and a tick until the match is gone. The outcome comes back
 * through the world's push callback, which picks the player's own entry out of the game-over
 * message and keeps it for play to return.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <nlohmann/json.hpp>

#include "board/records/block_info.h"
#include "board/rules/moves.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"
#include "tests/soak/environment.h"
#include "tests/support/temp_folder.h"

namespace localserver {
namespace {

/// Somebody who makes any move that he sees, in matches against robots. They need neither clients nor a socket, and
/// pass in an instant.
class AnyMove {
  public:
    AnyMove() {
        world_.push = [this](std::int64_t, Common::Cmd, const google::protobuf::Message& message) { hear(message); };
        makeRobots(world_);
        uid_ = accountOf(world_, "device", "de");
    }

    /// The least experience in each league.
    std::vector<int> leagues() const {
        // A row counts only when its Segment equals the number of leagues found so far. Rows with
        // the segments 0, 0, 1, 1, 2 therefore give the Exp of the first, third and fifth, which
        // needs the table in ascending order.
        std::vector<int> experience;
        for (const Tables::Json& tier : world_.tables.rows("02_Segment"))
            if (tier.at("Segment") == experience.size()) experience.push_back(tier.at("Exp"));
        return experience;
    }

    /// His own entry in the result.
    VexMatch3::PlayerInfo play(unsigned seed, int experience, Common::GameRoomMode mode) {
        // Both generators start again from the seed, so that the moves and the seating do not
        // depend on how many random numbers the match before has used.
        world_.random.seed(seed);
        chance_.seed(seed);
        world_.database.run("UPDATE accounts SET exp = ? WHERE uid = ?", experience, uid_);
        const MatchKind kind{.mode = mode};
        std::vector<std::int64_t> players = drawRobots(world_, kind.seats() - 1, {uid_});
        players.push_back(uid_);
        // He was appended last; without the shuffle he would have the same seat in each match, and
        // the one who begins has an advantage.
        std::ranges::shuffle(players, chance_);
        matches_.start(players, kind);
        matches_.matchOf(uid_)->enter(uid_);
        while (Match* match = matches_.matchOf(uid_)) {
            move(*match);
            now_ += 500;
            matches_.tick();
        }
        return own_;
    }

  private:
    void hear(const google::protobuf::Message& message) {
        const auto* envelope = dynamic_cast<const GameCommon::GameSrvMessage*>(&message);
        VexMatch3::GameOverRsp result;
        // The order of the tests matters: the data is parsed only after the cast has succeeded and
        // the command is the end of the game.
        if (!envelope || envelope->cmd() != GameCommon::MsGameOverBrd || !result.ParseFromString(envelope->data()))
            return;
        for (const VexMatch3::GameOverReward& entry : result.rank_reward())
            if (entry.player_info().usr_basic_info().uid() == uid_) own_ = entry.player_info();
    }

    /// Refused while others play.
    void move(Match& match) {
        const std::vector<Game::swap_move> moves = Game::possible_moves(match.board());
        GameCommon::GameSrvMessage request;
        // With no move left on the board he asks for a deadlock check instead, or the match would
        // wait for a swap that cannot come.
        request.set_cmd(moves.empty() ? GameCommon::MsCheckDeadlockReq : GameCommon::MsBlockMoveReq);
        if (!moves.empty()) {
            const Game::swap_move any = moves[chance_() % moves.size()];
            VexMatch3::BlaockMoveReq swap;
            *swap.mutable_first_block() = Game::block_at(any.from);
            *swap.mutable_second_block() = Game::block_at(any.to);
            request.set_data(swap.SerializeAsString());
        }
        match.handle(uid_, request);
    }

    // The order of the members counts: the world is built from the folder and reads the clock, and
    // the matches are built from the world.
    TempFolder data_{"rivals"};
    std::int64_t now_ = 1'800'000'000'000;
    World world_{data_.path, BUNDLES "/host/Config", [this] { return now_; }};
    Matches matches_{world_};
    std::mt19937 chance_;
    std::int64_t uid_ = 0;
    VexMatch3::PlayerInfo own_;
};

// Of a hundred matches in each league. The table comes last.
TEST(Rivals, SuitThePlayersLeague) {
    const unsigned first = fromEnvironment("SEED", 1), matches = fromEnvironment("MATCHES", 100);
    AnyMove player;
    const std::vector<int> leagues = player.leagues();
    ASSERT_EQ(leagues.size(), 7u);
    std::string table =
        "          against one            in a team\nleague    won  drawn   lost    won  drawn   lost\n";
    std::vector<double> won;
    for (std::size_t league = 0; league < leagues.size(); ++league) {
        table += fmt::format("{:<6}", league + 1);
        for (const auto mode : {Common::GrmTwoPlayers, Common::GrmFourPlayers}) {
            std::map<VexMatch3::WonStatus, int> ends;
            for (unsigned seed = first; seed < first + matches; ++seed)
                ++ends[player.play(seed, leagues[league], mode).won_status()];
            for (const auto end : {VexMatch3::WsWon, VexMatch3::WsDraw, VexMatch3::WsLose})
                table += fmt::format("{:7}", ends[end]);
            // Only duels enter the comparison, in percent, so that the limits below hold for any
            // MATCHES: 10 wins of 40 give 25.
            if (mode == Common::GrmTwoPlayers) won.push_back(100. * ends[VexMatch3::WsWon] / matches);
        }
        table += "\n";
    }
    std::printf("%s", table.c_str());
    EXPECT_NEAR(won.front(), 50, 12) << "who begins wins about half of his matches";
    EXPECT_LT(won[3], won.front());
    // Index 3 is the middle one of the seven leagues, so the share has to fall from the first to
    // the middle and on to the last.
    EXPECT_LT(won.back(), won[3]);
    EXPECT_LT(won.back(), 15) << "the best league is for the best";
}

}  // namespace
}  // namespace localserver
