#include "localserver/match/match.h"

#include <algorithm>

#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "localserver/match/records.h"
#include "localserver/match/robot.h"

namespace localserver {
namespace {

constexpr int rounds = 4;
constexpr int moves_a_turn = 2;
constexpr int turn_time = 30000;
constexpr int entering_time = 10000;   // how long the match waits for everybody
constexpr int start_animation = 3500;  // on the clients, before the first turn's banner
constexpr int turn_banner = 2500;      // the turn's clock starts after it
constexpr int round_banner = 3000;     // boards are held so long
constexpr int swap_slide = 1050;       // another player's swap, before its cascade
constexpr int hammer_swing = 2000;
constexpr int hammer_pause = 2500;
constexpr int refresh_show = 1000;
constexpr int refresh_pause = 2000;
constexpr int mix_flight = 1000;
constexpr int step_pause = 1000;  // of the turn's clock
constexpr int margin = 300;       // for the way to the clients and back
constexpr int most_draws = 8000;  // clients replay up to 10000; a turn's own draws must fit in as well

int64_t freshSeed(ny_Random& random) {
    return random.__temper() << 32 | random.__temper();
}

// A step as other players see it: its blasts, then clearing and falling.
int64_t shownFor(const Game::step& step) {
    const float falling = std::max(0.7f, Game::refill_delay + step.fall.longest);
    return static_cast<int64_t>(1000 * (step.plan.delay + falling));
}

template <class Body, class Handler>
int32_t with(const std::string& data, Handler handler) {
    Body body;
    return body.ParseFromString(data) ? handler(body) : CommonRsp::CommonErrorWrongAction;
}

VexMatch3::Skills* usableSkill(VexMatch3::PlayerInfo& player, GameCommon::SkillsKind kind) {
    for (VexMatch3::Skills& skill : *player.mutable_skills_list()) {
        if (skill.skills_kind() == kind && skill.can_use()) return &skill;
    }
    return nullptr;
}

VexMatch3::PlayerInfo startingInfo(const MatchPlayer& player) {
    VexMatch3::PlayerInfo info;
    *info.mutable_usr_basic_info() = player.card;
    info.set_remain_play_times(moves_a_turn);
    info.mutable_props()->set_props_kind(player.prop);
    for (auto kind : {GameCommon::SkHammer, GameCommon::SkSwap}) {
        VexMatch3::Skills& skill = *info.add_skills_list();
        skill.set_skills_kind(kind);
        skill.set_can_use(true);
    }
    return info;
}

}  // namespace

Match::Match(const std::vector<MatchPlayer>& players, int64_t seed, MatchLink link)
    : link_(std::move(link)), random_(seed), own_(~seed), created_(link_.clock()) {
    for (const MatchPlayer& player : players) {
        seats_.push_back({startingInfo(player), player.prop_cost, player.robot, player.robot});
    }
    Game::deal_board(board_, own_);
}

VexMatch3::Match3Context Match::enter(int64_t uid) {
    if (Seat* seat = find(uid)) seat->entered = true;
    return context();
}

bool Match::leave(int64_t uid) {
    const Seat* seat = find(uid);
    if (!seat || seats_.size() != 2 || finished_) return false;
    finish(seat);
    return true;
}

void Match::handle(int64_t uid, const GameCommon::GameSrvMessage& request) {
    Seat* seat = find(uid);
    if (!seat || finished_) return;
    const int32_t code = answer(*seat, request);
    if (code == CommonRsp::Success) return;
    GameCommon::GameSrvMessage refusal;
    refusal.set_cmd(request.cmd() + 1);  // a reply's number follows its request's
    refusal.mutable_rsp_head()->set_code(code);
    link_.send(uid, refusal);
}

void Match::tick() {
    if (finished_) return;
    const int64_t now = link_.clock();
    if (!started_) {
        const bool complete = std::ranges::all_of(seats_, &Seat::entered);
        if (!complete && now < created_ + entering_time) return;
        started_ = true;
        startClock(now + start_animation + turn_banner);
    }
    if (now < shown_until_) return;
    if (seats_[turn_].info.remain_play_times() < 1 || now >= deadline_) {
        nextTurn();
    } else if (seats_[turn_].robot && now >= robot_acts_) {
        playRobot();
    }
}

void Match::startClock(int64_t starts) {
    deadline_ = starts + turn_time;
    shown_until_ = std::max(shown_until_, starts);
    robot_acts_ = shown_until_ + thinkingTime(own_);
}

void Match::nextTurn() {
    seats_[turn_].info.set_remain_play_times(0);
    turn_ = (turn_ + 1) % seats_.size();
    const bool new_round = turn_ == 0;
    if (new_round && round_ == rounds) return finish(nullptr);
    if (new_round) {
        ++round_;
        for (Seat& seat : seats_) seat.info.set_remain_play_times(moves_a_turn);
    }
    Game::reset_temp(board_);
    if (random_.count() > most_draws) random_ = ny_Random(freshSeed(own_));
    startClock(link_.clock() + (new_round ? round_banner : turn_banner));
    broadcast(new_round ? GameCommon::MsRoundStartBrd : GameCommon::MsTurnPlayBrd, context());
}

// More points win; whoever gives up has lost whatever his points.
void Match::finish(const Seat* loser) {
    finished_ = true;
    int scores[2] = {};
    for (size_t i = 0; i < seats_.size(); ++i) scores[i % 2] += seats_[i].info.score();
    VexMatch3::GameOverRsp result;
    for (size_t i = 0; i < seats_.size(); ++i) {
        VexMatch3::PlayerInfo& info = *result.add_rank_reward()->mutable_player_info();
        info = seats_[i].info;
        const int lead = loser ? (loser == &seats_[i] ? -1 : 1) : scores[i % 2] - scores[1 - i % 2];
        info.set_won_status(lead > 0 ? VexMatch3::WsWon : lead < 0 ? VexMatch3::WsLose : VexMatch3::WsDraw);
    }
    if (link_.reward) link_.reward(result);
    broadcast(GameCommon::MsGameOverBrd, result);
}

void Match::playRobot() {
    Seat& robot = seats_[turn_];
    if (!Game::check_can_move(board_)) {
        checkDeadlock(robot);
    } else {
        Game::hint_snapshot seen = Game::take_snapshot(board_);
        seen.own_kind = colour(robot);
        seen.can_use_hammer = usableSkill(robot.info, GameCommon::SkHammer) != nullptr;
        seen.can_use_refresh = usableSkill(robot.info, GameCommon::SkSwap) != nullptr;
        const RobotAction action = chooseAction(board_, seen, own_);
        if (action.type == Game::hint_type::move) {
            VexMatch3::BlaockMoveReq request;
            *request.mutable_first_block() = blockOf(action.move.from);
            *request.mutable_second_block() = blockOf(action.move.to);
            move(robot, request);
        } else {
            const bool hammer = action.type == Game::hint_type::sk_hammer;
            VexMatch3::UseSkillReq request;
            request.set_skill_kind(hammer ? GameCommon::SkHammer : GameCommon::SkSwap);
            if (hammer) *request.add_block() = blockOf(action.move.from);
            useSkill(robot, request);
        }
    }
    robot_acts_ = shown_until_ + thinkingTime(own_);
}

int32_t Match::answer(Seat& seat, const GameCommon::GameSrvMessage& request) {
    const std::string& data = request.data();
    switch (request.cmd()) {
        case GameCommon::MsBlockMoveReq:
            return with<VexMatch3::BlaockMoveReq>(data, [&](const auto& body) { return move(seat, body); });
        case GameCommon::MsUseSkillReq:
            return with<VexMatch3::UseSkillReq>(data, [&](const auto& body) { return useSkill(seat, body); });
        case GameCommon::MsCheckDeadlockReq:
            return checkDeadlock(seat);
        case GameCommon::MsInGameChatReq:
            return with<VexMatch3::InGameChatReq>(data, [&](const auto& body) { return chat(seat, body); });
        case GameCommon::MsInGameGiftReq:
            return with<VexMatch3::InGameGameGiftReq>(data, [&](const auto& body) { return give(seat, body); });
        default:
            return CommonRsp::CommonErrorWrongAction;
    }
}

int32_t Match::move(Seat& seat, const VexMatch3::BlaockMoveReq& request) {
    if (!onTurn(seat)) return CommonRsp::CommonErrorWrongTurn;
    const int left = seat.info.remain_play_times();
    if (left < 1) return CommonRsp::CommonErrorWrongAction;
    const Game::cells origins = Game::apply_swap(board_, cellOf(request.first_block()), cellOf(request.second_block()));
    if (origins.empty()) return CommonRsp::CommonErrorWrongAction;
    seat.info.set_remain_play_times(left - 1);
    VexMatch3::BlockChangeRsp reply = play(seat, origins, swap_slide);
    reply.set_data(request.SerializeAsString());
    broadcast(GameCommon::MsBlockMoveRsp, reply);
    return CommonRsp::Success;
}

int32_t Match::useSkill(Seat& seat, const VexMatch3::UseSkillReq& request) {
    if (!onTurn(seat)) return CommonRsp::CommonErrorWrongTurn;
    VexMatch3::Skills* skill = usableSkill(seat.info, request.skill_kind());
    const bool hammer = request.skill_kind() == GameCommon::SkHammer;
    const Game::cell target = hammer && request.block_size() > 0 ? cellOf(request.block(0)) : Game::cell();
    if (!skill || (hammer && request.block_size() == 0) || !target.on_board()) return CommonRsp::CommonErrorWrongAction;
    skill->set_can_use(false);
    VexMatch3::UseSkillRsp reply;
    reply.set_skill_kind(request.skill_kind());
    *reply.mutable_block() = request.block();
    if (hammer) {
        deadline_ += hammer_pause;
        reply.set_data(play(seat, {target}, hammer_swing).SerializeAsString());
    } else {
        deadline_ += refresh_pause;
        reply.set_data(mixBoard(seat, refresh_show + mix_flight).SerializeAsString());
    }
    broadcast(GameCommon::MsUseSkillRsp, reply);
    return CommonRsp::Success;
}

// Everybody gets the new board; who asked without need gets an answer without one.
int32_t Match::checkDeadlock(const Seat& seat) {
    VexMatch3::CheckDeadlockRsp reply;
    if (Game::check_can_move(board_)) {
        send(seat, GameCommon::MsCheckDeadlockRsp, reply);
    } else {
        reply.set_data(mixBoard(seat, mix_flight).SerializeAsString());
        broadcast(GameCommon::MsCheckDeadlockRsp, reply);
    }
    return CommonRsp::Success;
}

int32_t Match::chat(const Seat& seat, const VexMatch3::InGameChatReq& request) {
    VexMatch3::InGameChatRsp reply;
    reply.set_type(request.type());
    reply.set_data(request.data());
    reply.set_uid(seat.info.usr_basic_info().uid());
    broadcast(GameCommon::MsInGameChatRsp, reply);
    return CommonRsp::Success;
}

int32_t Match::give(const Seat& seat, const VexMatch3::InGameGameGiftReq& gift) {
    const int64_t giver = seat.info.usr_basic_info().uid();
    if (!find(gift.to_uid()) || gift.amount() < 1 || !link_.pay) return CommonRsp::CommonErrorWrongAction;
    if (const int32_t code = link_.pay(giver, gift)) return code;
    VexMatch3::InGameGameGiftRsp reply;
    reply.set_from_uid(giver);
    reply.set_to_uid(gift.to_uid());
    reply.set_gift_id(gift.gift_id());
    reply.set_amount(gift.amount());
    broadcast(GameCommon::MsInGameGiftRsp, reply);
    return CommonRsp::Success;
}

// Plays a whole cascade, books what it earns and notes when the clients will have shown it; `lead` passes before it.
VexMatch3::BlockChangeRsp Match::play(Seat& seat, Game::cells origins, int64_t lead) {
    Game::move_state state{.play_kind = colour(seat)};
    VexMatch3::BlockChangeRsp reply;
    int64_t shown = lead + margin;
    for (const Game::step& step : Game::resolve(board_, random_, origins, state)) {
        *reply.add_block_match_result_list() = resultOf(step);
        shown += shownFor(step);
    }
    VexMatch3::PlayerInfo& info = seat.info;
    info.set_score(info.score() + state.all_socre);
    info.mutable_props()->set_energy_points(std::min(info.props().energy_points() + state.energy, seat.prop_cost));
    // A player has places for two moves; an extra one is lost when both are taken.
    if (state.isAddPoint && info.remain_play_times() < moves_a_turn) {
        info.set_remain_play_times(info.remain_play_times() + 1);
    }
    deadline_ += step_pause * state.count;
    shown_until_ = std::max(shown_until_, link_.clock()) + shown;
    *reply.mutable_cur_player() = info;
    return reply;
}

VexMatch3::Match3Context Match::mixBoard(const Seat& seat, int64_t shown) {
    Game::reshuffle(board_, own_);
    shown_until_ = std::max(shown_until_, link_.clock()) + shown + margin;
    VexMatch3::Match3Context mixed = context();
    mixed.set_current_uid(seat.info.usr_basic_info().uid());
    return mixed;
}

Match::Seat* Match::find(int64_t uid) {
    const auto seat = std::ranges::find(seats_, uid, [](const Seat& seat) { return seat.info.usr_basic_info().uid(); });
    return seat == seats_.end() ? nullptr : &*seat;
}

Game::BlockKind Match::colour(const Seat& seat) const {
    return static_cast<Game::BlockKind>(&seat - seats_.data() + Game::BkRed);
}

VexMatch3::Match3Context Match::context() const {
    VexMatch3::Match3Context context;
    for (const Seat& seat : seats_) *context.add_player_info_list() = seat.info;
    context.set_current_uid(seats_[turn_].info.usr_basic_info().uid());
    context.set_rounds(round_);
    const int64_t left = started_ ? deadline_ - link_.clock() : turn_time;
    context.set_countdown_tms(std::clamp<int64_t>(left, 0, turn_time));
    context.set_table_status(GameCommon::MtsPlaying);
    *context.mutable_block_table() = tableOf(board_);
    context.set_current_seed(random_.Sead());
    context.set_usage_count(random_.count());
    return context;
}

void Match::send(const Seat& seat, GameCommon::Match3SEL command, const google::protobuf::Message& body) {
    if (seat.robot) return;
    GameCommon::GameSrvMessage message;
    message.mutable_rsp_head();
    message.set_cmd(command);
    message.set_data(body.SerializeAsString());
    link_.send(seat.info.usr_basic_info().uid(), message);
}

void Match::broadcast(GameCommon::Match3SEL command, const google::protobuf::Message& body) {
    for (const Seat& seat : seats_) send(seat, command, body);
}

}  // namespace localserver
