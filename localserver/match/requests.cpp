/// What players ask for, and what their boards do then.
#include <algorithm>

#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "localserver/match/match.h"
#include "localserver/match/records.h"

namespace localserver {
namespace {

/// How long the clients show things, in milliseconds.
constexpr int swap_slide = 1050;  // another player's swap, before its cascade
constexpr int hammer_swing = 2000;
constexpr int hammer_pause = 2500;
constexpr int refresh_show = 1000;
constexpr int refresh_pause = 2000;
constexpr int mix_flight = 1000;
constexpr int step_pause = 1000;  // of the turn's clock
constexpr int margin = 300;       // for the way to the clients and back

/// A step as other players see it: its blasts, then clearing and falling.
std::int64_t shownFor(const Game::step& step) {
    const float falling = std::max(0.7f, Game::refill_delay + step.fall.longest);
    return static_cast<std::int64_t>(1000 * (step.plan.delay + falling));
}

template <class Body, class Handler>
std::int32_t with(const std::string& data, Handler handler) {
    Body body;
    return body.ParseFromString(data) ? handler(body) : CommonRsp::CommonErrorWrongAction;
}

}  // namespace

std::int32_t Match::answer(Seat& seat, const GameCommon::GameSrvMessage& request) {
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

std::int32_t Match::move(Seat& seat, const VexMatch3::BlaockMoveReq& request) {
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

std::int32_t Match::useSkill(Seat& seat, const VexMatch3::UseSkillReq& request) {
    if (!onTurn(seat)) return CommonRsp::CommonErrorWrongTurn;
    VexMatch3::Skills* skill = usableSkill(seat, request.skill_kind());
    const bool hammer = request.skill_kind() == GameCommon::SkHammer;
    const Game::cell target = request.block_size() > 0 ? cellOf(request.block(0)) : Game::cell{-1, -1};
    if (!skill || (hammer && !target.on_board())) return CommonRsp::CommonErrorWrongAction;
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

/// Everybody gets the new board; who asked without need gets an answer without one.
std::int32_t Match::checkDeadlock(const Seat& seat) {
    VexMatch3::CheckDeadlockRsp reply;
    if (Game::check_can_move(board_)) {
        send(seat, GameCommon::MsCheckDeadlockRsp, reply);
    } else {
        reply.set_data(mixBoard(seat, mix_flight).SerializeAsString());
        broadcast(GameCommon::MsCheckDeadlockRsp, reply);
    }
    return CommonRsp::Success;
}

std::int32_t Match::chat(const Seat& seat, const VexMatch3::InGameChatReq& request) {
    VexMatch3::InGameChatRsp reply;
    reply.set_type(request.type());
    reply.set_data(request.data());
    reply.set_uid(seat.info.usr_basic_info().uid());
    broadcast(GameCommon::MsInGameChatRsp, reply);
    return CommonRsp::Success;
}

std::int32_t Match::give(const Seat& seat, const VexMatch3::InGameGameGiftReq& gift) {
    const std::int64_t giver = seat.info.usr_basic_info().uid();
    if (!find(gift.to_uid()) || gift.amount() < 1 || !link_.pay) return CommonRsp::CommonErrorWrongAction;
    if (const std::int32_t code = link_.pay(giver, gift)) return code;
    VexMatch3::InGameGameGiftRsp reply;
    reply.set_from_uid(giver);
    reply.set_to_uid(gift.to_uid());
    reply.set_gift_id(gift.gift_id());
    reply.set_amount(gift.amount());
    broadcast(GameCommon::MsInGameGiftRsp, reply);
    return CommonRsp::Success;
}

/// Plays a whole cascade, books what it earns and notes when the clients will have shown it; `lead` passes before it.
VexMatch3::BlockChangeRsp Match::play(Seat& seat, Game::cells origins, std::int64_t lead) {
    Game::move_state state{.play_kind = colour(seat)};
    VexMatch3::BlockChangeRsp reply;
    std::int64_t shown = lead + margin;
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

VexMatch3::Match3Context Match::mixBoard(const Seat& seat, std::int64_t shown) {
    Game::reshuffle(board_, own_);
    shown_until_ = std::max(shown_until_, link_.clock()) + shown + margin;
    VexMatch3::Match3Context mixed = context();
    mixed.set_current_uid(seat.info.usr_basic_info().uid());
    return mixed;
}

VexMatch3::Skills* Match::usableSkill(Seat& seat, GameCommon::SkillsKind kind) {
    for (VexMatch3::Skills& skill : *seat.info.mutable_skills_list()) {
        if (skill.skills_kind() == kind && skill.can_use()) return &skill;
    }
    return nullptr;
}

}  // namespace localserver
