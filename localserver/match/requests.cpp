/// What players ask for, and what their boards do then.
#include <algorithm>

#include "board/records/prop_record.h"
#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "board/rules/timings.h"
#include "localserver/match/match.h"

namespace localserver {
namespace {

namespace timing = Game::timing;
using timing::milliseconds;

constexpr int margin = 300;  // for the way to the clients and back

/// Notes the steps for the clients, and returns how long other players see them: blasts, then clearing and falling.
std::int64_t tell(const std::vector<Game::step>& steps, Game::result_list& list) {
    std::int64_t shown = 0;
    for (const Game::step& step : steps) {
        *list.Add() = Game::result_of(step);
        // Steps are shown one after another, so their times add up. Within a step, showing it and
        // refilling overlap, so only the longer of the two counts.
        shown += milliseconds(step.plan.delay + std::max(timing::shown_step, Game::refill_delay + step.fall.longest));
    }
    return shown;
}

template <class Body, class Handler>
std::int32_t with(const std::string& data, Handler handler) {
    // Bytes that do not parse are answered as a wrong action, and the handler never runs.
    Body body;
    return body.ParseFromString(data) ? handler(body) : CommonRsp::CommonErrorWrongAction;
}

}  // namespace

// Whose turn it is gets checked by the handlers, not here: moves, props and skills need the turn,
// while chat, gifts, deadlock checks and tile changes are taken from any seat.
std::int32_t Match::answer(Seat& seat, const GameCommon::GameSrvMessage& request) {
    const std::string& data = request.data();
    switch (request.cmd()) {
        case GameCommon::MsBlockMoveReq:
            return with<VexMatch3::BlaockMoveReq>(data, [&](const auto& body) { return move(seat, body); });
        case GameCommon::MsUsePropsReq:
            return with<VexMatch3::UsePropsReq>(data, [&](const auto& body) { return useProp(seat, body); });
        case GameCommon::MsUseSkillReq:
            return with<VexMatch3::UseSkillReq>(data, [&](const auto& body) { return useSkill(seat, body); });
        case GameCommon::MsCheckDeadlockReq:
            return checkDeadlock(seat);
        case GameCommon::MsTestSpecialReq:
            return with<VexMatch3::TestSoecialReq>(data, [&](const auto& body) { return changeTile(body); });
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
    const Game::cells origins =
        Game::apply_swap(board_, Game::cell_of(request.first_block()), Game::cell_of(request.second_block()));
    // No origins means that the swap is refused. This comes before the move is counted, so a
    // refused swap costs nothing.
    if (origins.empty()) return CommonRsp::CommonErrorWrongAction;
    // Counted before the cascade, because book gives an extra move only to a player who has fewer
    // than moves_a_turn. Taken off afterwards, the first move of a full turn could never earn one.
    seat.info.set_remain_play_times(left - 1);
    VexMatch3::BlockChangeRsp reply = play(seat, origins, milliseconds(timing::shown_swap));
    // The request goes back inside the reply, so that everybody learns which two tiles were
    // swapped.
    reply.set_data(request.SerializeAsString());
    broadcast(GameCommon::MsBlockMoveRsp, reply);
    return CommonRsp::Success;
}

/// His own one, when it is charged; some need a tile that he has picked.
std::int32_t Match::useProp(Seat& seat, const VexMatch3::UsePropsReq& request) {
    if (!onTurn(seat)) return CommonRsp::CommonErrorWrongTurn;
    VexMatch3::PlayerInfo& info = seat.info;
    const Game::prop_row* prop = Game::find_prop(request.props_kind());
    // The cell (-1, -1) stands for no tile. Anything but exactly one block counts as none, which
    // matters only for props that pick.
    const Game::cell picked = request.block_size() == 1 ? Game::cell_of(request.block(0)) : Game::cell{-1, -1};
    if (!prop || request.props_kind() != info.props().props_kind() || !charged(seat) || info.remain_play_times() < 1 ||
        (prop->picks && !picked.on_board())) {
        return CommonRsp::CommonErrorWrongAction;
    }
    // Emptied before the prop plays, so that the energy which its own blasts earn is kept and
    // counts towards the next charge.
    info.mutable_props()->set_energy_points(0);
    const Game::prop_play play = prop->choose(board_, random_, picked);
    // Has to be written before perform runs, while the board still stands as it was when the prop
    // chose its tiles.
    VexMatch3::UsePropsRsp reply = Game::reply_of(play, board_);

    Game::prop_result result;
    // Both stages below share this state, so their score, energy and step count add up and are
    // booked once.
    Game::move_state state{.play_type = Game::play_type::prop, .play_kind = colour(seat)};
    std::int64_t shown = 0;
    const auto perform = [&](const Game::prop_play& stage, Game::result_list& steps) {
        const Game::prop_time time = Game::time_of(stage);
        // The turn is prolonged by the prop's own pause here; the pauses for the cascade's steps
        // are added in book.
        deadline_ += milliseconds(time.pause);
        shown += milliseconds(time.hit) + tell(Game::resolve(board_, random_, stage, state), steps);
    };
    perform(play, result.steps);
    if (prop->kind == Game::PkSrPunkBoy) {
        // Drawn from the board that the first stage has left behind, so it cannot be moved up.
        // When nothing is drawn, the reply simply has no second stage.
        if (const auto special = Game::draw_special(board_, random_)) {
            result.special = special->hit.first();
            perform(*special, result.special_steps);
        }
    }
    if (prop->kind == Game::PkSrDeng) {
        const int gifts = std::size(timing::lamp_moves);
        // Comes before book: if these moves lift the player to moves_a_turn or above, an extra
        // move earned by the same play is lost.
        info.set_remain_play_times(std::min(info.remain_play_times() + gifts, Game::most_moves));
    }
    book(seat, state, shown);
    // Copied after book, so that the clients get the new score, energy and moves.
    result.player = info;
    Game::write(reply, result);
    broadcast(GameCommon::MsUsePropsRsp, reply);
    return CommonRsp::Success;
}

std::int32_t Match::useSkill(Seat& seat, const VexMatch3::UseSkillReq& request) {
    if (!onTurn(seat)) return CommonRsp::CommonErrorWrongTurn;
    // Null when he does not have the skill or has used it up.
    VexMatch3::Skills* skill = usableSkill(seat, request.skill_kind());
    const bool hammer = request.skill_kind() == GameCommon::SkHammer;
    const Game::cell target = request.block_size() > 0 ? Game::cell_of(request.block(0)) : Game::cell{-1, -1};
    // Only the hammer needs a tile. Any other skill that he can use mixes the whole board.
    if (!skill || (hammer && !target.on_board())) return CommonRsp::CommonErrorWrongAction;
    // Marked as used before play, which copies the seat's info into its reply; later, the clients
    // would still be shown the skill as usable.
    skill->set_can_use(false);
    VexMatch3::UseSkillRsp reply;
    reply.set_skill_kind(request.skill_kind());
    *reply.mutable_block() = request.block();
    if (hammer) {
        deadline_ += milliseconds(timing::hammer_pause);
        // The struck tile is the only origin of an ordinary cascade, and the swing is the time
        // that passes before it.
        reply.set_data(play(seat, {target}, milliseconds(timing::hammer_swing)).SerializeAsString());
    } else {
        deadline_ += milliseconds(timing::refresh_pause);
        reply.set_data(mixBoard(seat, milliseconds(timing::refresh_show + timing::refresh_flight)).SerializeAsString());
    }
    broadcast(GameCommon::MsUseSkillRsp, reply);
    return CommonRsp::Success;
}

/// Everybody gets the new board; who asked without need gets an answer without one.
std::int32_t Match::checkDeadlock(const Seat& seat) {
    VexMatch3::CheckDeadlockRsp reply;
    // A board that still has a move is never mixed here, and then only the one who asked gets the
    // reply. No turn is needed and no move is spent.
    if (Game::check_can_move(board_)) {
        send(seat, GameCommon::MsCheckDeadlockRsp, reply);
    } else {
        reply.set_data(mixBoard(seat, milliseconds(timing::refresh_flight)).SerializeAsString());
        broadcast(GameCommon::MsCheckDeadlockRsp, reply);
    }
    return CommonRsp::Success;
}

// Costs no move and needs no turn. The board is not resolved afterwards, so a match that the
// change makes is left standing.
std::int32_t Match::changeTile(const VexMatch3::TestSoecialReq& request) {
    const Game::star_ref& star = board_.GetStar(Game::cell_of(request.block()));
    const int kind = request.block().block_kind(), fun = request.funct();
    const bool known =
        kind >= Game::BkRed && kind <= Game::BkPurple && fun >= Game::BfNormal && fun <= Game::BkLightning;
    if (!host_.testers || !star || !known) return CommonRsp::CommonErrorWrongAction;
    star->kind = static_cast<Game::BlockKind>(kind);
    star->ChangeFun(static_cast<Game::BlockFunct>(fun));
    VexMatch3::TestSoecialRsp reply;
    *reply.mutable_block() = Game::block_of(star->pos(), star->face());
    broadcast(GameCommon::MsTestSpecialRsp, reply);
    return CommonRsp::Success;
}

std::int32_t Match::chat(const Seat& seat, const VexMatch3::InGameChatReq& request) {
    VexMatch3::InGameChatRsp reply;
    reply.set_type(request.type());
    reply.set_data(request.data());
    // The sender is named from the seat that the request came in on.
    reply.set_uid(seat.info.usr_basic_info().uid());
    broadcast(GameCommon::MsInGameChatRsp, reply);
    return CommonRsp::Success;
}

std::int32_t Match::give(const Seat& seat, const VexMatch3::InGameGameGiftReq& gift) {
    const std::int64_t giver = seat.info.usr_basic_info().uid();
    // To oneself would be charm and wealth for coins.
    if (!find(gift.to_uid()) || gift.to_uid() == giver || gift.amount() < 1 || !host_.pay)
        return CommonRsp::CommonErrorWrongAction;
    // Paying comes after all other checks, so a refused gift costs nothing. Any code but 0 goes
    // back as it is, and the players are told of the gift only once it is paid.
    if (const std::int32_t code = host_.pay(giver, gift)) return code;
    VexMatch3::InGameGameGiftRsp reply;
    reply.set_from_uid(giver);
    reply.set_to_uid(gift.to_uid());
    reply.set_gift_id(gift.gift_id());
    reply.set_amount(gift.amount());
    broadcast(GameCommon::MsInGameGiftRsp, reply);
    return CommonRsp::Success;
}

/// Plays a whole cascade; `lead` passes on the clients before it.
VexMatch3::BlockChangeRsp Match::play(Seat& seat, Game::cells origins, std::int64_t lead) {
    Game::move_state state{.play_kind = colour(seat)};
    VexMatch3::BlockChangeRsp reply;
    // The order counts: resolve changes the board and fills the state, tell fills the reply and
    // measures its length, book needs both, and the player's info is copied last, with what he has
    // earned.
    const auto steps = Game::resolve(board_, random_, origins, state);
    book(seat, state, lead + tell(steps, *reply.mutable_block_match_result_list()));
    *reply.mutable_cur_player() = seat.info;
    return reply;
}

/// What a play has earned, and when the clients will have shown it.
void Match::book(Seat& seat, const Game::move_state& state, std::int64_t shown) {
    VexMatch3::PlayerInfo& info = seat.info;
    info.set_score(info.score() + state.all_socre);
    // Energy stops at the prop's cost: with a cost of 30, 25 points and 8 more make 30, not 33.
    // Without a prop the cost is 0, and so the energy stays 0.
    info.mutable_props()->set_energy_points(std::min(info.props().energy_points() + state.energy, seat.prop_cost));
    // An extra move is lost while the player has all of his own.
    if (state.isAddPoint && info.remain_play_times() < Game::moves_a_turn) {
        info.set_remain_play_times(info.remain_play_times() + 1);
    }
    // Each step counted in the state prolongs the running turn, so that long cascades do not eat
    // up the player's time to think.
    deadline_ += milliseconds(timing::step_pause) * state.count;
    // A new show starts when the last one ends, or now if that is over. With 2000 to show and the
    // last one ending at 10000, the new end is 12300 when the clock says 9000, and 13300 when it
    // says 11000.
    shown_until_ = std::max(shown_until_, host_.clock()) + shown + margin;
}

VexMatch3::Match3Context Match::mixBoard(const Seat& seat, std::int64_t shown) {
    // Drawn from the server's own generator. The other one is shared with the clients, and numbers
    // taken from it here would put the two sides out of step.
    Game::reshuffle(board_, own_);
    shown_until_ = std::max(shown_until_, host_.clock()) + shown + margin;
    VexMatch3::Match3Context mixed = context();
    // Names the player who caused the mixing; after a deadlock check that need not be the one
    // whose turn it is.
    mixed.set_current_uid(seat.info.usr_basic_info().uid());
    return mixed;
}

bool Match::charged(const Seat& seat) {
    // Without the first test, a seat that has no prop, and so a cost of 0, would count as charged
    // with no energy at all.
    return seat.prop_cost > 0 && seat.info.props().energy_points() >= seat.prop_cost;
}

// The pointer leads into the seat's own list, so that the caller can mark the skill as used. Of
// several of one kind, the first unused one is found.
VexMatch3::Skills* Match::usableSkill(Seat& seat, GameCommon::SkillsKind kind) {
    for (VexMatch3::Skills& skill : *seat.info.mutable_skills_list()) {
        if (skill.skills_kind() == kind && skill.can_use()) return &skill;
    }
    return nullptr;
}

}  // namespace localserver
