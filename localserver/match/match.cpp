/*
 * Runs one match in which the seats take turns on a shared board. People act through handle(),
 * while tick() starts the match, ends turns and lets robots play, all by the host's clock. Each
 * turn has a deadline, a time until which something is still shown, and a time when a robot acts;
 * startClock() sets all three. Clients get the board with the seed and draw count of one random
 * generator, so draws that they cannot replay have to come from the other one. Once the match is
 * finished, requests and ticks do nothing.
 */
#include "localserver/match/match.h"

#include <algorithm>

#include "board/records/block_info.h"
#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "board/rules/timings.h"

namespace localserver {
namespace {

namespace timing = Game::timing;
using timing::milliseconds;

constexpr int turn_time = 30000;  // from the end of its banner
/// The match's start and its first banner, which take nothing from that.
const std::int64_t first_turn = milliseconds(timing::game_start + timing::turn_start);
constexpr int entering_time = 10000;  // how long the match waits for everybody
constexpr int most_draws = 8000;      // clients replay up to 10000; a turn's own draws must fit in as well

std::int64_t freshSeed(ny_Random& random) {
    // Drawn in a statement of its own, because the order of two draws within one expression would
    // be open.
    const std::int64_t upper = random.__temper();
    return upper << 32 | random.__temper();
}

VexMatch3::PlayerInfo startingInfo(const MatchPlayer& player) {
    VexMatch3::PlayerInfo info;
    *info.mutable_usr_basic_info() = player.card;
    info.set_remain_play_times(Game::moves_a_turn);
    info.mutable_props()->set_props_kind(player.prop);
    // A charged prop starts with just as many energy points as it costs.
    info.mutable_props()->set_energy_points(player.charged ? player.prop_cost : 0);
    for (auto kind : {GameCommon::SkHammer, GameCommon::SkSwap}) {
        VexMatch3::Skills& skill = *info.add_skills_list();
        skill.set_skills_kind(kind);
        skill.set_can_use(true);
    }
    return info;
}

/// Robots play as well as suits the people whom they meet, with them and against them.
int leagueOf(const std::vector<MatchPlayer>& players) {
    int leagues = 0, people = 0;
    for (const MatchPlayer& player : players) {
        if (player.robot) continue;
        leagues += player.league;
        ++people;
    }
    // The average of the people's leagues, rounded to the nearest: 2 and 3 give (5 + 1) / 2 = 3.
    // Without people it is 0.
    return people > 0 ? (leagues + people / 2) / people : 0;
}

}  // namespace

// The second generator gets the inverted seed, so the deal and the robots' choices do not move the
// count of the first one, which clients follow.
Match::Match(const std::vector<MatchPlayer>& players, std::int64_t seed, MatchHost host)
    : host_(std::move(host)), league_(leagueOf(players)), random_(seed), own_(~seed), created_(host_.clock()) {
    for (const MatchPlayer& player : players) {
        // A robot counts as having entered, so the match does not wait for it.
        seats_.push_back({startingInfo(player), player.prop_cost, player.robot, player.robot});
    }
    Game::deal_board(board_, own_);
}

VexMatch3::Match3Context Match::enter(std::int64_t uid) {
    if (Seat* seat = find(uid)) seat->entered = true;
    return context();
}

bool Match::leave(std::int64_t uid) {
    const Seat* seat = find(uid);
    // Only a match of two ends when somebody leaves. In a larger one the seat stays, and its turns
    // end at their deadlines.
    if (!seat || seats_.size() != 2 || finished_) return false;
    finish(seat);
    return true;
}

void Match::handle(std::int64_t uid, const GameCommon::GameSrvMessage& request) {
    Seat* seat = find(uid);
    // Strangers, late requests and unknown commands get no reply at all.
    if (!seat || finished_ || !GameCommon::Match3SEL_IsValid(request.cmd())) return;
    const std::int32_t code = answer(*seat, request);
    if (code == CommonRsp::Success) return;
    GameCommon::GameSrvMessage refusal;
    refusal.set_cmd(request.cmd() + 1);  // a reply's number follows its request's
    refusal.mutable_rsp_head()->set_code(code);
    host_.send(uid, refusal);
}

void Match::tick() {
    if (finished_) return;
    const std::int64_t now = host_.clock();
    if (!started_) {
        const bool complete = std::ranges::all_of(seats_, &Seat::entered);
        // A match created at 1000 begins at 11000 at the latest, even if somebody is still
        // missing.
        if (!complete && now < created_ + entering_time) return;
        started_ = true;
        startClock(now + first_turn);
    }
    // Holds even past the deadline: what is being shown comes to its end before the turn changes
    // or a robot acts.
    if (now < shown_until_) return;
    if (seats_[turn_].info.remain_play_times() < 1 || now >= deadline_) {
        nextTurn();
    } else if (seats_[turn_].robot && now >= robot_acts_) {
        playRobot();
    }
}

void Match::startClock(std::int64_t starts) {
    deadline_ = starts + turn_time;
    // Never moves back, in case something is shown for longer than the banner. With a start at
    // 5000 the deadline is 35000 in either case.
    shown_until_ = std::max(shown_until_, starts);
    robot_acts_ = shown_until_ + thinkingTime(own_);
    robot_has_used_skill_ = false;
}

void Match::nextTurn() {
    // Whoever ran out of time loses the moves he had left, and the context sent below shows that.
    seats_[turn_].info.set_remain_play_times(0);
    turn_ = (turn_ + 1) % seats_.size();
    // The turn is back at the first seat, so everybody has played. After the last round the match
    // ends before the round is counted up.
    const bool new_round = turn_ == 0;
    if (new_round && round_ == Game::rounds_a_match) return finish(nullptr);
    if (new_round) {
        ++round_;
        for (Seat& seat : seats_) seat.info.set_remain_play_times(Game::moves_a_turn);
    }
    Game::reset_temp(board_);
    // Changed only between turns, so that the context sent below brings clients the new seed. A
    // turn may begin with 8000 draws and still has 2000 that they can replay.
    if (random_.count() > most_draws) random_ = ny_Random(freshSeed(own_));
    // Has to come before the broadcast, whose countdown is taken from the new deadline.
    startClock(host_.clock() + milliseconds(new_round ? timing::round_hold : timing::turn_start));
    broadcast(new_round ? GameCommon::MsRoundStartBrd : GameCommon::MsTurnPlayBrd, context());
}

/// More points win; whoever gives up has lost whatever his points.
void Match::finish(const Seat* quitter) {
    finished_ = true;
    int scores[2] = {};
    // Seats of the same parity are one side: of four players, 0 and 2 play against 1 and 3.
    for (size_t i = 0; i < seats_.size(); ++i) scores[i % 2] += seats_[i].info.score();
    VexMatch3::GameOverRsp result;
    for (size_t i = 0; i < seats_.size(); ++i) {
        VexMatch3::PlayerInfo& info = *result.add_rank_reward()->mutable_player_info();
        info = seats_[i].info;
        // With 120 points against 90 the leads are 30 and -30, and equal points are a draw. When
        // somebody quits, points do not count: he gets -1 and the other one 1.
        const int lead = quitter ? (quitter == &seats_[i] ? -1 : 1) : scores[i % 2] - scores[1 - i % 2];
        info.mutable_player_status()->set_quit(quitter == &seats_[i]);
        info.set_won_status(lead > 0 ? VexMatch3::WsWon : lead < 0 ? VexMatch3::WsLose : VexMatch3::WsDraw);
    }
    if (host_.reward) host_.reward(result);
    broadcast(GameCommon::MsGameOverBrd, result);
}

void Match::playRobot() {
    Seat& robot = seats_[turn_];
    if (!Game::check_can_move(board_)) {
        checkDeadlock(robot);
    } else {
        Game::hint_snapshot seen = Game::take_snapshot(board_);
        seen.own_kind = colour(robot);
        seen.can_use_prop = charged(robot);
        // A robot uses at most one skill a turn, be it hammer or swap; startClock() allows the
        // next one.
        seen.can_use_hammer = !robot_has_used_skill_ && usableSkill(robot, GameCommon::SkHammer) != nullptr;
        seen.can_use_refresh = !robot_has_used_skill_ && usableSkill(robot, GameCommon::SkSwap) != nullptr;
        act(robot, chooseAction(board_, seen, robot.info.props().props_kind(), league_, own_));
    }
    // Set after the action, which may have prolonged what is shown. With the old time, already
    // past, he would act again without thinking.
    robot_acts_ = shown_until_ + thinkingTime(own_);
}

void Match::act(Seat& robot, const RobotAction& action) {
    const VexMatch3::BlockInfo from = Game::block_at(action.move.from);
    if (action.type == Game::hint_type::move) {
        VexMatch3::BlaockMoveReq request;
        *request.mutable_first_block() = from;
        *request.mutable_second_block() = Game::block_at(action.move.to);
        move(robot, request);
    } else if (action.type == Game::hint_type::prop) {
        VexMatch3::UsePropsReq request;
        request.set_props_kind(robot.info.props().props_kind());
        *request.add_block() = from;
        useProp(robot, request);
    } else {
        // Set whatever becomes of the request, so that a refused skill is not chosen again in this
        // turn.
        robot_has_used_skill_ = true;
        const bool hammer = action.type == Game::hint_type::sk_hammer;
        VexMatch3::UseSkillReq request;
        request.set_skill_kind(hammer ? GameCommon::SkHammer : GameCommon::SkSwap);
        // The other skill concerns no single block, so its request names none.
        if (hammer) *request.add_block() = from;
        useSkill(robot, request);
    }
}

Match::Seat* Match::find(std::int64_t uid) {
    const auto seat = std::ranges::find(seats_, uid, [](const Seat& one) { return one.info.usr_basic_info().uid(); });
    return seat == seats_.end() ? nullptr : &*seat;
}

Game::BlockKind Match::colour(const Seat& seat) const {
    // The seat's index picks the colour: the first is red, the next has the kind that follows. The
    // reference must point into the list of seats, as a copy would give a meaningless distance.
    return static_cast<Game::BlockKind>(&seat - seats_.data() + Game::BkRed);
}

VexMatch3::Match3Context Match::context() const {
    VexMatch3::Match3Context context;
    for (const Seat& seat : seats_) *context.add_player_info_list() = seat.info;
    context.set_current_uid(seats_[turn_].info.usr_basic_info().uid());
    context.set_rounds(round_);
    // The clients' clocks run while banners are shown, so a whole turn comes on top of these.
    const std::int64_t left = started_ ? deadline_ - host_.clock() : first_turn + turn_time;
    // The deadline may have passed while something is still shown, and clients then get 0.
    context.set_countdown_tms(std::max<std::int64_t>(left, 0));
    context.set_table_status(GameCommon::MtsPlaying);
    *context.mutable_block_table() = Game::table_of(board_);
    // Seed and count together tell a client how far to bring its own generator.
    context.set_current_seed(random_.Sead());
    context.set_usage_count(random_.count());
    return context;
}

void Match::send(const Seat& seat, GameCommon::Match3SEL command, const google::protobuf::Message& body) {
    if (seat.robot) return;
    GameCommon::GameSrvMessage message;
    // Creates the head with its default code, so that clients find one in the message.
    message.mutable_rsp_head();
    message.set_cmd(command);
    message.set_data(body.SerializeAsString());
    host_.send(seat.info.usr_basic_info().uid(), message);
}

void Match::broadcast(GameCommon::Match3SEL command, const google::protobuf::Message& body) {
    for (const Seat& seat : seats_) send(seat, command, body);
}

}  // namespace localserver
