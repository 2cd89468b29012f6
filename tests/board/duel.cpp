/*
 * Joins the client's session to a server match in one process through two queues of delayed
 * letters. The session calls the Duel as its match_link, which posts to the server's queue; what
 * the match sends comes back through the other queue into hear. Each step moves the common clock
 * on, delivers, ticks the match and then draws one client frame. Since GamePart is static, one
 * Duel at a time can be alive, and its destructor clears that state for the next.
 */
#include "tests/board/duel.h"

#include <algorithm>

#include "board/session/game_swaper.h"
#include "board/session/print.h"
#include "engine/scene/world.h"
#include "tests/support/boards.h"

using nyFramework::ny_update;

namespace Game {
namespace {

template <class Body>
GamePart::Message read(const std::string& data) {
    auto body = std::make_shared<Body>();
    // A body that can't be parsed fails the test but is still returned.
    EXPECT_TRUE(body->ParseFromString(data));
    return body;
}

GamePart::Message bodyOf(const GameCommon::GameSrvMessage& message) {
    switch (message.cmd()) {
        case GameCommon::MsBlockMoveRsp:
            return read<VexMatch3::BlockChangeRsp>(message.data());
        case GameCommon::MsUsePropsRsp:
            return read<VexMatch3::UsePropsRsp>(message.data());
        case GameCommon::MsUseSkillRsp:
            return read<VexMatch3::UseSkillRsp>(message.data());
        case GameCommon::MsCheckDeadlockRsp:
            return read<VexMatch3::CheckDeadlockRsp>(message.data());
        case GameCommon::MsGameOverBrd:
            return read<VexMatch3::GameOverRsp>(message.data());
        default:
            return read<VexMatch3::Match3Context>(message.data());
    }
}

}  // namespace

Duel::Duel(std::int64_t seed, Setup setup) : setup_(setup), player_(static_cast<unsigned>(seed)) {
    engine::World::reset();
    ny_update::TotalTime = 0;
    ny_update::make();
    std::vector<localserver::MatchPlayer> players;
    for (int i = 0; i < setup.players; ++i) {
        localserver::MatchPlayer& player = players.emplace_back();
        // The own seat gets own_uid, the others own_uid + 1 + seat: with the client in seat 0,
        // seat 1 is 102.
        player.card.set_uid(i == setup.seat ? own_uid : own_uid + 1 + i);
        const auto props = all_props();
        // Steps of four through the table give the seats different props, and the seed shifts them
        // all.
        const PropsKind prop = setup.prop.value_or(props[static_cast<size_t>(seed + 4 * i) % props.size()].kind);
        player.prop = static_cast<GameCommon::PropsKind>(prop);
        player.charged = setup.prop.has_value();
        player.prop_cost = 6;
        player.robot = i != setup.seat;
        player.league = 6;  // where robots do all that they can
    }
    const auto send = [this](std::int64_t uid, const GameCommon::GameSrvMessage& message) {
        // deaf counts at the moment of sending: letters that are already in the queue still
        // arrive.
        if (uid == own_uid && !deaf) post(to_client_, [this, message] { hear(message); });
    };
    match_ = std::make_unique<localserver::Match>(players, seed, localserver::MatchHost{[this] { return now; }, send});
    // A pointer without ownership: its owner is empty, so letting go of LINK doesn't delete this
    // Duel.
    GamePart::LINK = std::shared_ptr<match_link>(std::shared_ptr<void>(), this);
    // Comes last, as it calls back through LINK.
    GamePart::EnterRoom();
}

Duel::~Duel() {
    // match_over may have made this false, and the session can ask has_room while it clears.
    room = true;
    GamePart::ClearGame();
    // Would otherwise point to a Duel that is gone.
    GamePart::LINK = nullptr;
    GamePart::player_list.clear();
    engine::World::reset();
}

void Duel::post(std::deque<Letter>& way, std::function<void()> open) {
    const std::int64_t due = now + setup_.latency + extra_delay;
    // A letter doesn't overtake the one before it. Posted at 1000 with a latency of 40 and
    // extra_delay 9000, one is due at 10040; the next, posted at 9000 without the extra, would be
    // due at 9040 but waits until 10040 as well.
    way.push_back({way.empty() ? due : std::max(due, way.back().due), std::move(open)});
}

void Duel::deliver(std::deque<Letter>& way) {
    while (!way.empty() && way.front().due <= now) {
        // Taken out before it is opened, as opening may post new letters or ask whether the queues
        // are empty.
        const Letter letter = std::move(way.front());
        way.pop_front();
        letter.open();
    }
}

void Duel::hear(const GameCommon::GameSrvMessage& message) {
    const std::int32_t code = message.rsp_head().code();
    // An error goes on without a body, so the data of a refused message isn't parsed.
    GamePart::GameSrvMessage(static_cast<GameCommon::Match3SEL>(message.cmd()), code ? nullptr : bodyOf(message), code);
}

void Duel::enter_room(std::function<void(const Room::EnterRoomRsp&)> finish) {
    ++asked_count;
    post(to_server_, [this, finish] {
        // Gives the old value and counts down to zero at most: with 2, two requests get no answer
        // and the third does. The match doesn't learn of the lost ones.
        if (std::exchange(lost_answers, std::max(lost_answers - 1, 0)) > 0) return;
        Room::EnterRoomRsp reply;
        reply.mutable_rsp_head()->set_code(match_->finished() ? CommonRsp::CommonErrorWrongAction : 0);
        VexMatch3::Match3Context context = match_->enter(own_uid);
        if (countdown) context.set_countdown_tms(*countdown);
        reply.set_context(context.SerializeAsString());
        post(to_client_, [finish, reply] { finish(reply); });
    });
}

void Duel::SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) {
    // Noted when it is sent, before the latency, so tests can see a move that the server hasn't
    // got yet.
    sent.push_back(command);
    GameCommon::GameSrvMessage envelope;
    envelope.set_cmd(command);
    envelope.set_data(message.SerializeAsString());
    post(to_server_, [this, envelope] {
        match_->handle(own_uid, envelope);
        if (!match_->finished()) return;
        GameCommon::GameSrvMessage refusal;
        // Relies on each answer's command being its request's plus one. The refusal is posted
        // after whatever the match itself sent, and deaf doesn't stop it.
        refusal.set_cmd(envelope.cmd() + 1);
        refusal.mutable_rsp_head()->set_code(CommonRsp::CommonErrorRoomNotExist);
        post(to_client_, [this, refusal] { hear(refusal); });
    });
}

void Duel::step() {
    freeze(frame);
    ny_update::Step(frame);
}

void Duel::freeze(float seconds) {
    for (float passed = 0; passed < seconds; passed += frame) {
        // 50 ms a round. With a latency of 40, a letter of this frame reaches the server in the
        // next one, and its answer reaches the client in the one after.
        now += static_cast<std::int64_t>(frame * 1000);
        deliver(to_server_);
        match_->tick();
        deliver(to_client_);
    }
}

void Duel::swapOnce() {
    // Looks at all that was sent so far, so an earlier swap ends the wait at once.
    const auto sent_swap = [this] { return std::ranges::count(sent, GameCommon::MsBlockMoveReq) > 0; };
    for (int i = 0; i < 4000 && !sent_swap(); ++i) {
        step();
        act();
    }
    ASSERT_TRUE(sent_swap());
}

void Duel::run(float seconds) {
    for (float passed = 0; passed < seconds; passed += frame) step();
}

void Duel::act() {
    if (quiet()) player_.look(static_cast<double>(now) / 1000);
}

void Duel::play() {
    for (int i = 0; i < 40000 && result.rank_reward().empty(); ++i) {
        step();
        act();
        if (!quiet()) quiet_since_ = now;
        // Waiting messages take a few frames to begin.
        const std::int64_t quiet_for = now - quiet_since_;
        // The clock moves by 50, so both values are hit exactly, once in each quiet stretch. The
        // first compares the boards, the second the players too, as difference adds them after
        // 1500.
        if (quiet_for != 500 && quiet_for != 2000) continue;
        const std::string seen = difference();
        ASSERT_EQ(seen, "") << "after " << static_cast<float>(i) * frame << " s";
    }
    ASSERT_FALSE(result.rank_reward().empty()) << "the match does not end";
}

bool Duel::quiet() const {
    // Letters under way count as unrest, since the two sides may rightly differ until they arrive.
    return GamePart::isINIT && !game_logic2::checking() && !game_swaper::Swaping && !GamePart::wait &&
           to_client_.empty() && to_server_.empty();
}

std::string Duel::difference() const {
    std::string own, servers;
    const auto own_lines = board_text(GamePart::board), server_lines = board_text(match_->board());
    for (size_t i = 0; i < own_lines.size(); ++i) {
        own += own_lines[i] + "\n";
        servers += server_lines[i] + "\n";
    }
    // Prop energy is on its way for a while.
    if (quiet_since_ + 1500 < now) {
        // Asks the match directly, past the queues, so asked_count stays as it is.
        const VexMatch3::Match3Context context = match_->enter(own_uid);
        for (const VexMatch3::PlayerInfo& player : context.player_info_list()) {
            servers += GamePart_Print::StrPlayer(player);
            own += GamePart_Print::StrPlayer(*GamePart::GetPlayerInfo(player.usr_basic_info().uid()));
        }
    }
    return own == servers ? "" : "the client has\n" + own + "the server has\n" + servers;
}

}  // namespace Game
