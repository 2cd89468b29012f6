/*
 * Plays whole matches in memory against the match server under a fake clock and checks what its
 * clients are told. Table builds the match, lets people and robots sit at it, carries requests in
 * and hands replies back to the Client of each person. A Client keeps its own board and panels:
 * its own moves are resolved again with the shared rules and compared with the reply, while those
 * of others are replayed from the reply. Time passes when a test calls pass(), which ticks the
 * match, so turns, robots and the end of a match depend on it. The tests compare boards and
 * panels, then cover robots, time limits, refusals and leaving.
 */
#include "localserver/match/match.h"

#include <gtest/gtest.h>

#include <map>

#include "board/records/prop_record.h"
#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "tests/localserver/boards.h"

namespace localserver {
namespace {

using Game::cell;
using Game::cells;

constexpr int prop_cost = 6;

cells cellsOf(const google::protobuf::RepeatedPtrField<VexMatch3::BlockInfo>& blocks) {
    cells result;
    for (const VexMatch3::BlockInfo& block : blocks) result.add(Game::cell_of(block));
    return result;
}

// The board as one string, so that a failed comparison prints it whole. Each tile is one number,
// 10 * fun + kind: fun 2 with kind 3 reads 23. The line breaks after y 6, the last of seven.
std::string text(const Game::board& board) {
    std::string result;
    for (cell c : cells::all()) {
        const Game::star_ref& star = board.GetStar(c);
        result += std::to_string(10 * star->fun + star->kind) + (c.y == 6 ? "\n" : ",");
    }
    return result;
}

// What a player's panel shows.
struct Panel {
    int moves = 2;
    int score = 0;
    int energy = 0;
    bool operator==(const Panel&) const = default;
};

// A player's own copy of the match: plays his moves ahead and everybody else's after the server's word.
class Client {
  public:
    Client(std::int64_t own, int colour) : uid(own), colour_(static_cast<Game::BlockKind>(colour)) {}

    // Panels take the order in which the server lists the players, and later lookups by place rely
    // on it. The first turn is set up from this context, not from a broadcast.
    void enter(const VexMatch3::Match3Context& context) {
        load(board, context.block_table());
        for (const auto& player : context.player_info_list()) players_.push_back(player.usr_basic_info().uid());
        panels.resize(players_.size());
        turn(context);
    }

    void receive(const GameCommon::GameSrvMessage& message) {
        ++heard[message.cmd()];
        EXPECT_EQ(message.rsp_head().code(), 0) << message.cmd();
        switch (message.cmd()) {
            case GameCommon::MsBlockMoveRsp: {
                const auto reply = parse<VexMatch3::BlockChangeRsp>(message.data());
                const auto move = parse<VexMatch3::BlaockMoveReq>(reply.data());
                // The move is paid for before its result is credited, since a special block gives
                // a move back only below 2. From 2 moves it goes to 1 and back to 2; in the other
                // order the player would be left with 1.
                --panelOf(reply).moves;
                play(reply, Game::swap_move{Game::cell_of(move.first_block()), Game::cell_of(move.second_block())});
                break;
            }
            case GameCommon::MsUsePropsRsp:
                replayProp(parse<VexMatch3::UsePropsRsp>(message.data()));
                break;
            case GameCommon::MsUseSkillRsp: {
                const auto reply = parse<VexMatch3::UseSkillRsp>(message.data());
                // A hammer blow is played out block by block and costs no move. The other skills
                // send a whole board, which replaces the client's own.
                if (reply.skill_kind() == GameCommon::SkHammer) {
                    play(parse<VexMatch3::BlockChangeRsp>(reply.data()), Game::cell_of(reply.block(0)));
                } else {
                    load(board, parse<VexMatch3::Match3Context>(reply.data()).block_table());
                }
                break;
            }
            case GameCommon::MsCheckDeadlockRsp: {
                const auto reply = parse<VexMatch3::CheckDeadlockRsp>(message.data());
                load(board, parse<VexMatch3::Match3Context>(reply.data()).block_table());
                break;
            }
            case GameCommon::MsRoundStartBrd:
                for (Panel& panel : panels) panel.moves = 2;
                Game::reset_temp(board);
                turn(parse<VexMatch3::Match3Context>(message.data()));
                break;
            case GameCommon::MsTurnPlayBrd:
                // Whoever was on turn loses his unused moves. This must come before turn(), which
                // overwrites current with the next player.
                panels.at(placeOf(current)).moves = 0;
                Game::reset_temp(board);
                turn(parse<VexMatch3::Match3Context>(message.data()));
                break;
            case GameCommon::MsGameOverBrd:
                result = parse<VexMatch3::GameOverRsp>(message.data());
                break;
        }
    }

    bool onTurn() const { return current == uid; }

    const std::int64_t uid;
    std::int64_t current = 0;
    Game::board board;
    std::vector<Panel> panels;
    std::map<int, int> heard;
    VexMatch3::GameOverRsp result;

  private:
    template <class Message>
    static Message parse(const std::string& data) {
        Message message;
        EXPECT_TRUE(message.ParseFromString(data));
        return message;
    }

    void turn(const VexMatch3::Match3Context& context) {
        current = context.current_uid();
        // Seed and usage count put the client's generator at the server's place in the sequence,
        // so that tiles drawn while resolving his own moves come out the same.
        random_ = ny_Random(context.current_seed(), context.usage_count());
        EXPECT_EQ(random_.count(), context.usage_count());
    }

    size_t placeOf(std::int64_t player) const {
        // An unknown player yields players_.size(), which panels.at() then turns into an exception
        // instead of a wrong panel.
        return static_cast<size_t>(std::ranges::find(players_, player) - players_.begin());
    }
    Panel& panelOf(const VexMatch3::BlockChangeRsp& reply) {
        return panels.at(placeOf(reply.cur_player().usr_basic_info().uid()));
    }

    // Works out the panel from the reply's blocks alone, to be compared with the server's own
    // figures. Each cleared or special block is one point, so three cleared and one special make
    // 4.
    void credit(const VexMatch3::BlockChangeRsp& reply) {
        Panel& panel = panelOf(reply);
        // A player's colour is his place plus one: the first collects colour 1, the second colour
        // 2. Table hands out colours to its clients in the same order.
        const auto colour = static_cast<int>(&panel - panels.data()) + 1;
        bool special = false;
        const auto count = [&](const VexMatch3::BlockInfo& block) {
            ++panel.score;
            // A block of the player's own colour adds one energy, up to the price of the prop:
            // from 5, two such blocks still give 6.
            panel.energy = std::min(panel.energy + (block.block_kind() == colour), prop_cost);
        };
        for (const VexMatch3::BlockMatchResult& step : reply.block_match_result_list()) {
            std::ranges::for_each(step.clear_black(), count);
            std::ranges::for_each(step.special_black(), count);
            special |= step.special_black_size() > 0;
        }
        // One move comes back per reply, however many special blocks it made, and not beyond 2.
        if (special && panel.moves < 2) ++panel.moves;
    }

    void play(const VexMatch3::BlockChangeRsp& reply, Game::swap_move move) {
        credit(reply);
        if (reply.cur_player().usr_basic_info().uid() == uid) {
            // The swap is made on the client's board first; the cells it returns are where
            // resolving starts. The reply serves here for comparison, not as the source of the new
            // tiles.
            check(reply, Game::apply_swap(board, move.from, move.to));
        } else {
            board.exchange(move.from, move.to);
            replay(reply.block_match_result_list());
        }
    }

    void play(const VexMatch3::BlockChangeRsp& reply, cell target) {
        credit(reply);
        if (reply.cur_player().usr_basic_info().uid() == uid) {
            check(reply, {target});
        } else {
            replay(reply.block_match_result_list());
        }
    }

    // Props are replayed from the reply even if they are the client's own. The prop's direct
    // effect goes on the board first, then the steps that follow from it.
    void replayProp(const VexMatch3::UsePropsRsp& reply) {
        auto played = Game::result_of(reply);
        ASSERT_TRUE(played);
        const auto prop = Game::play_of(reply, *played, board);
        ASSERT_TRUE(prop) << reply.props_kind();
        apply(board, *prop);
        // The duck's new tiles wait over the board already.
        if (!prop->row.empty()) played->steps[0].clear_new_black();
        Panel& panel = panels.at(placeOf(played->player.usr_basic_info().uid()));
        // A prop uses up all the energy, and the blocks it clears bring points but no new energy,
        // unlike those of a move.
        panel.energy = 0;
        for (const Game::result_list& steps : {played->steps, played->special_steps}) {
            for (const auto& step : steps) panel.score += step.clear_black_size() + step.special_black_size();
            replay(steps);
        }
        // This prop may lift the moves above the usual 2, but to no more than 4: 1 becomes 3, and
        // 3 becomes 4.
        if (prop->kind == Game::PkSrDeng) panel.moves = std::min(panel.moves + 2, 4);
    }

    void check(const VexMatch3::BlockChangeRsp& reply, cells origins) {
        Game::move_state state{.play_kind = colour_};
        const auto steps = Game::resolve(board, random_, origins, state);
        // Steps are compared by index below, so a different count has to stop here before the
        // reply is read out of range.
        ASSERT_EQ(steps.size(), reply.block_match_result_list_size());
        for (size_t i = 0; i < steps.size(); ++i) {
            const VexMatch3::BlockMatchResult& expected = reply.block_match_result_list(static_cast<int>(i));
            EXPECT_EQ(steps[i].plan.cleared(), cellsOf(expected.clear_black()));
            EXPECT_EQ(steps[i].plan.made(), cellsOf(expected.special_black()));
        }
    }

    // Repeats the server's steps without drawing random tiles: the new ones come from the message
    // and wait in a queue per column until check_empty fills the gaps.
    void replay(const Game::result_list& steps) {
        Game::queued_tiles source(board);
        for (const VexMatch3::BlockMatchResult& step : steps) {
            // Within a step the order matters: cleared tiles go first, the remaining ones turn
            // special, and the new tiles must be queued before the gaps are filled.
            for (cell c : cellsOf(step.clear_black())) board.take(c);
            for (const VexMatch3::BlockInfo& block : step.special_black()) {
                board.GetStar(Game::cell_of(block))->ChangeFun(static_cast<Game::BlockFunct>(block.block_finct()));
            }
            for (const VexMatch3::BlockInfo& block : step.new_black()) {
                board.Stars_7xN.at(block.pos_x())
                    .push_back(
                        std::make_shared<Game::game_star>(cell{}, static_cast<Game::BlockKind>(block.block_kind())));
            }
            EXPECT_TRUE(Game::check_empty(board, cells::all(), source).complete);
        }
        // A tile left over means that the server sent more than the gaps on this board needed, so
        // the two boards have parted.
        for (const auto& queue : board.Stars_7xN) EXPECT_TRUE(queue.empty());
    }

    Game::BlockKind colour_;
    std::vector<std::int64_t> players_;
    ny_Random random_{0};
};

constexpr int best_league = 6;  // where robots do all that they can

struct Table {
    // People sit first and robots after them, with uids from 1000 up; people therefore need uids
    // below 1000. The seed also shifts which prop each player holds, so a run over several seeds
    // varies them.
    explicit Table(int robots, std::vector<std::int64_t> people, std::int64_t seed = 7,
                   const std::vector<int>& leagues = {}) {
        std::vector<MatchPlayer> players;
        for (std::int64_t uid : people) clients.emplace(uid, Client(uid, static_cast<int>(clients.size()) + 1));
        for (int i = 0; i < robots; ++i) people.push_back(1000 + i);
        for (std::int64_t uid : people) {
            MatchPlayer& player = players.emplace_back();
            player.card.set_uid(uid);
            const auto props = Game::all_props();
            player.prop =
                static_cast<GameCommon::PropsKind>(props[static_cast<size_t>(seed + uid) % props.size()].kind);
            player.prop_cost = prop_cost;
            player.robot = uid >= 1000;
            // Leagues are given in seating order, and players beyond the list get the best one.
            // With {0, 6}, two people and two robots, the people have 0 and 6 and both robots 6.
            player.league = players.size() <= leagues.size() ? leagues[players.size() - 1] : best_league;
        }
        // The callbacks hold this, so a Table must stay where it was built. Clients are created
        // before the match, because receive() looks them up by uid and throws for one that is not
        // there.
        match.emplace(players, seed,
                      MatchHost{.clock = [this] { return now; },
                                .send = [this](std::int64_t uid, const auto& message) { receive(uid, message); }});
        for (auto& [uid, client] : clients) client.enter(match->enter(uid));
    }

    void receive(std::int64_t uid, const GameCommon::GameSrvMessage& message) {
        // Refusals are kept for the test and not passed on, as a Client expects code 0 in whatever
        // it hears.
        if (message.rsp_head().code() != 0) {
            refused = message.rsp_head().code();
        } else {
            clients.at(uid).receive(message);
        }
    }

    template <class Body>
    void ask(std::int64_t uid, GameCommon::Match3SEL command, const Body& body) {
        GameCommon::GameSrvMessage request;
        request.set_cmd(command);
        request.set_data(body.SerializeAsString());
        // Cleared before each request, so 0 afterwards means that this request was not refused,
        // not that an earlier one was fine.
        refused = 0;
        match->handle(uid, request);
    }

    void move(std::int64_t uid, Game::swap_move move) {
        VexMatch3::BlaockMoveReq body;
        *body.mutable_first_block() = Game::block_at(move.from);
        *body.mutable_second_block() = Game::block_at(move.to);
        ask(uid, GameCommon::MsBlockMoveReq, body);
    }

    void pass(std::int64_t milliseconds) {
        // The match ticks before the clock moves on, so pass(3000) makes 30 ticks, the last of
        // them 100 ms before the end.
        for (const std::int64_t end = now + milliseconds; now < end; now += 100) match->tick();
    }

    std::vector<Panel> panels() {
        std::vector<Panel> result;
        // Uid 0 belongs to nobody at the table; it serves to read the context without acting for a
        // player.
        const VexMatch3::Match3Context context = match->enter(0);
        for (const auto& info : context.player_info_list()) {
            result.push_back({info.remain_play_times(), info.score(), info.props().energy_points()});
        }
        return result;
    }

    std::int64_t now = 1000000;
    std::int32_t refused = 0;
    std::map<std::int64_t, Client> clients;
    std::optional<Match> match;
};

// Boards and panels of all clients are the server's after every message, whoever plays.
TEST(Match, ClientsNeverDiffer) {
    int moves_heard = 0, skills_heard = 0;
    for (std::int64_t seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(seed);
        Table table(2, {1, 2}, seed);
        // The limit keeps a match that never ends from hanging the test; the assertion after the
        // loop then fails instead.
        for (int turns = 0; !table.match->finished() && turns < 1000; ++turns) {
            table.pass(3000);
            for (auto& [uid, client] : table.clients) {
                // The match is asked again here because the move of the client before may have
                // ended it.
                if (client.onTurn() && !table.match->finished()) {
                    const auto moves = Game::possible_moves(client.board);
                    if (moves.empty()) {
                        table.ask(uid, GameCommon::MsCheckDeadlockReq, VexMatch3::CheckDeadlockReq());
                    } else {
                        // The turn counter picks among the possible moves, which varies the play
                        // yet repeats exactly for a given seed.
                        table.move(uid, moves[static_cast<size_t>(turns) % moves.size()]);
                    }
                }
                ASSERT_EQ(text(client.board), text(table.match->board()));
                if (!table.match->finished()) {
                    ASSERT_EQ(client.panels, table.panels());
                }
            }
        }
        ASSERT_TRUE(table.match->finished());
        const auto& heard = table.clients.at(1).heard;
        // Four players with four rounds make 16 turns. The first comes with enter(), three open
        // the later rounds, and the other 12 are announced as turns.
        EXPECT_EQ(heard.at(GameCommon::MsRoundStartBrd), 3);
        EXPECT_EQ(heard.at(GameCommon::MsTurnPlayBrd), 12);
        EXPECT_EQ(heard.at(GameCommon::MsGameOverBrd), 1);
        moves_heard += heard.at(GameCommon::MsBlockMoveRsp);
        if (heard.contains(GameCommon::MsUseSkillRsp)) skills_heard += heard.at(GameCommon::MsUseSkillRsp);
    }
    // 20 matches of 4 rounds with 4 players and 2 moves each make 640. It is a lower bound, since
    // special blocks and props give extra moves.
    EXPECT_GE(moves_heard, 20 * 4 * 4 * 2);
    EXPECT_GE(skills_heard, 20);
}

TEST(Match, RobotsPlayToTheEnd) {
    Table table(2, {});
    const std::int64_t start = table.now;
    while (!table.match->finished() && table.now < start + 1000000) table.pass(1000);
    EXPECT_TRUE(table.match->finished());
    // Measured on the fake clock, so it checks the robots' pauses and not the speed of the
    // machine.
    EXPECT_GT(table.now - start, 60000) << "they are people, not machines";
}

TEST(Match, RobotsPlayAsSuitsThePeopleWhomTheyMeet) {
    // Of two robots, while both people only watch.
    const auto points = [](const std::vector<int>& leagues) {
        int sum = 0;
        for (std::int64_t seed = 1; seed <= 10; ++seed) {
            Table table(2, {1, 2}, seed, leagues);
            while (!table.match->finished()) table.pass(1000);
            const std::vector<Panel> panels = table.panels();
            // Places 2 and 3 are the robots, seated after the two people. Their own league is the
            // best in each run, so just the people's leagues differ between the sums.
            sum += panels[2].score + panels[3].score;
        }
        return sum;
    };
    const int beginners = points({0, 0}), friends = points({0, best_league}), best = points({best_league, best_league});
    // The margins ask for at least 15 percent more points at each step, so a chance difference of
    // a few points does not pass for an effect.
    EXPECT_LT(beginners * 1.15, friends);
    EXPECT_LT(friends * 1.15, best);
    EXPECT_EQ(points({best_league + 1, best_league + 1}), best) << "nobody is above the best";
}

TEST(Match, TurnsEndByTime) {
    Table table(0, {1, 2});
    // After 35000 ms at most 1100 may be left of the first turn. The next 1200 ms put their last
    // tick at 36100, just enough to end it.
    table.pass(6000 + 29000);
    EXPECT_EQ(table.match->enter(1).current_uid(), 1);
    EXPECT_LE(table.match->enter(1).countdown_tms(), 1100);
    table.pass(1200);
    EXPECT_EQ(table.match->enter(1).current_uid(), 2);
    EXPECT_GT(table.match->enter(1).countdown_tms(), 32000) << "a whole turn after its banner";
    // Player 1 made no move, yet the moves he had left are gone with his turn.
    EXPECT_EQ(table.match->enter(1).player_info_list(0).remain_play_times(), 0);
}

TEST(Match, RefusesWhatTheRulesForbid) {
    Table table(0, {1, 2});
    table.pass(7000);
    const std::string before = text(table.match->board());
    const Game::swap_move good = Game::possible_moves(table.match->board()).at(0);
    // The swap itself is a possible one, so the turn is the reason for the refusal.
    table.move(2, good);
    // The swaps below are a cell with itself, two far corners, a pair with one cell outside and a
    // pair wholly outside.
    EXPECT_EQ(table.refused, CommonRsp::CommonErrorWrongTurn);
    for (const Game::swap_move& bad :
         {Game::swap_move{{0, 0}, {0, 0}}, {{0, 0}, {6, 6}}, {{-1, 0}, {0, 0}}, {{6, 99}, {7, 99}}}) {
        table.move(1, bad);
        EXPECT_EQ(table.refused, CommonRsp::CommonErrorWrongAction);
    }
    VexMatch3::UseSkillReq hammer;
    hammer.set_skill_kind(GameCommon::SkHammer);
    table.ask(1, GameCommon::MsUseSkillReq, hammer);
    EXPECT_EQ(table.refused, CommonRsp::CommonErrorWrongAction) << "no target";
    *hammer.add_block() = Game::block_at({3, 7});
    table.ask(1, GameCommon::MsUseSkillReq, hammer);
    EXPECT_EQ(table.refused, CommonRsp::CommonErrorWrongAction) << "off the board";
    // None of the refused requests may have changed a tile.
    EXPECT_EQ(text(table.match->board()), before);

    *hammer.mutable_block(0) = Game::block_at({3, 3});
    // The same request now has a target on the board and is accepted once; its exact repeat is
    // refused.
    table.ask(1, GameCommon::MsUseSkillReq, hammer);
    EXPECT_EQ(table.refused, 0);
    table.ask(1, GameCommon::MsUseSkillReq, hammer);
    EXPECT_EQ(table.refused, CommonRsp::CommonErrorWrongAction) << "used up";
}

TEST(Match, WhoLeavesLoses) {
    Table table(0, {1, 2});
    table.pass(7000);
    // Player 1 makes a move before he goes, so his loss is not for want of play.
    table.move(1, Game::possible_moves(table.match->board()).at(0));
    EXPECT_TRUE(table.match->leave(1));
    EXPECT_TRUE(table.match->finished());
    const auto& result = table.clients.at(2).result;
    // The entries are not sorted with the winner first: entry 0 has lost and entry 1 has won.
    EXPECT_EQ(result.rank_reward(0).player_info().won_status(), VexMatch3::WsLose);
    EXPECT_EQ(result.rank_reward(1).player_info().won_status(), VexMatch3::WsWon);
    EXPECT_FALSE(Table(2, {1, 2}).match->leave(1)) << "partners cannot be left";
}

}  // namespace
}  // namespace localserver
