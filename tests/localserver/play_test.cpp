#include <gtest/gtest.h>

#include <thread>

#include "board/rules/moves.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/match/tessel.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "tests/localserver/boards.h"
#include "tests/localserver/raw_client.h"

namespace localserver {
namespace {

// Asks for matches and plays the first move that he sees, on the board as the server tells it.
class Player : public RawClient {
  public:
    Player(TestServer& server, const char* device) : RawClient(server, device) {
        signIn();
        connect();
    }

    int ask(Common::GamePlayType type, int gear, Common::GameRoomMode mode = Common::GrmTwoPlayers) {
        GameMatchCommon::GameMatchReq request;
        request.set_game_play_type(type);
        request.set_gear(gear);
        request.set_game_room_mode(mode);
        send(Common::KRoomMatchReq, request.SerializeAsString());
        GameMatchCommon::GameMatchRsp reply;
        const auto frame = await(Common::KRoomMatchRsp);
        return frame && reply.ParseFromString(frame->body) ? reply.rsp_head().code() : -1;
    }

    GameMatchCommon::GameMatchResult found() {
        GameMatchCommon::GameMatchResult result;
        while (const auto frame = await(Common::KSysNotify)) {
            Proto::SysNotify::S2CSysNotify notification;
            EXPECT_TRUE(notification.ParseFromString(frame->body));
            const Proto::SysNotify::SingleSysNotify& item = notification.notify_list(0);
            if (item.classify() != Proto::SysClassifyGameNty::GncMatchResultNty) continue;
            EXPECT_TRUE(result.ParseFromString(item.content()));
            session_ = result.room_session();
            break;
        }
        return result;
    }

    // Enters and plays until the match is over.
    VexMatch3::GameOverRsp play() {
        VexMatch3::GameOverRsp result;
        bool moving = false;
        enter();
        while (const auto frame = receive(20000)) {
            if (frame->command == Common::KRoomEnterRsp) {
                const auto context = entered(*frame);
                if (moving || context.current_uid() != uid() || left(context) == 0) continue;
                move(context);
                moving = true;
                continue;
            }
            GameCommon::GameSrvMessage message;
            if (frame->command != Common::KRoomSrvNty && frame->command != Common::KRoomSrvRsp) continue;
            EXPECT_TRUE(message.ParseFromString(frame->body));
            EXPECT_EQ(message.rsp_head().code(), 0);
            if (message.cmd() == GameCommon::MsGameOverBrd) {
                EXPECT_TRUE(result.ParseFromString(message.data()));
                return result;
            }
            moving = false;
            enter();
        }
        return result;
    }

    void enter() {
        Room::EnterRoomReq request;
        *request.mutable_room_session() = session_;
        send(Common::KRoomEnterReq, request.SerializeAsString());
    }

    void exit() {
        Room::ExitRoomReq request;
        *request.mutable_room_session() = session_;
        send(Common::KRoomExitReq, request.SerializeAsString());
    }

    static VexMatch3::Match3Context entered(const Frame& frame) {
        Room::EnterRoomRsp reply;
        VexMatch3::Match3Context context;
        EXPECT_TRUE(reply.ParseFromString(frame.body) && context.ParseFromString(reply.context()));
        return context;
    }

  private:
    int left(const VexMatch3::Match3Context& context) const {
        for (const VexMatch3::PlayerInfo& player : context.player_info_list())
            if (player.usr_basic_info().uid() == uid()) return player.remain_play_times();
        return 0;
    }

    void move(const VexMatch3::Match3Context& context) {
        Game::board board;
        load(board, context.block_table());
        const auto moves = Game::possible_moves(board);
        GameCommon::GameSrvMessage envelope;
        *envelope.mutable_room_session() = session_;
        envelope.set_cmd(moves.empty() ? GameCommon::MsCheckDeadlockReq : GameCommon::MsBlockMoveReq);
        if (!moves.empty()) {
            VexMatch3::BlaockMoveReq move;
            *move.mutable_first_block() = Game::block_at(moves[0].from);
            *move.mutable_second_block() = Game::block_at(moves[0].to);
            envelope.set_data(move.SerializeAsString());
        }
        send(Common::KRoomSrvReq, envelope.SerializeAsString());
    }

    RoomCommon::RoomSession session_;
};

constexpr int fast = 30;

const VexMatch3::GameOverReward& entryOf(const VexMatch3::GameOverRsp& result, std::int64_t uid) {
    for (const VexMatch3::GameOverReward& entry : result.rank_reward())
        if (entry.player_info().usr_basic_info().uid() == uid) return entry;
    return VexMatch3::GameOverReward::default_instance();
}

TEST(Play, AgainstARobotToTheEnd) {
    TestServer server(fast);
    Player player(server, "player");
    const Common::UserInfo before = player.signIn().user_info();
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    const auto match = player.found();
    ASSERT_EQ(match.players_size(), 2);
    EXPECT_TRUE(match.matched());
    EXPECT_NE(match.players(0).robot(), match.players(1).robot());

    const VexMatch3::GameOverRsp result = player.play();
    ASSERT_EQ(result.rank_reward_size(), 2);
    EXPECT_GT(entryOf(result, player.uid()).player_info().score(), 0);
    // What the result promises is what the account got.
    int coins = 0, stars = 0;
    for (const Common::RewardItem& item : entryOf(result, player.uid()).reward_list()) {
        if (item.type() == Common::KCoin) coins += item.count();
        if (item.type() == Common::KStar) stars += item.count();
    }
    const Common::UserInfo after = player.signIn().user_info();
    EXPECT_EQ(after.extend_info().balance_status().user_coin(),
              before.extend_info().balance_status().user_coin() + coins);
    EXPECT_EQ(after.extend_info().game_status().starts_earned(), stars);
    EXPECT_GT(stars, 0);
    EXPECT_EQ(after.extend_info().game_status().game_played(), 1);
}

TEST(Play, TwoPeopleForCoins) {
    TestServer server(fast);
    Player mia(server, "mia"), noah(server, "noah");
    EXPECT_EQ(mia.ask(Common::GptCoin, 70), CommonRsp::RequestReject);
    EXPECT_EQ(mia.ask(Common::GptCoin, 5000), CommonRsp::CommonErrorNotEnoughMoney);
    ASSERT_EQ(mia.ask(Common::GptCoin, 100), CommonRsp::Success);
    ASSERT_EQ(noah.ask(Common::GptCoin, 100), CommonRsp::Success);
    const auto match = mia.found();
    EXPECT_EQ(noah.found().room_session().room_id(), match.room_session().room_id());
    ASSERT_EQ(match.players_size(), 2);
    EXPECT_FALSE(match.players(0).robot() || match.players(1).robot());

    const auto coins = [](Player& player) {
        return player.signIn().user_info().extend_info().balance_status().user_coin();
    };
    const int start = coins(mia);
    VexMatch3::GameOverRsp hers;
    std::thread she([&] { hers = mia.play(); });
    const VexMatch3::GameOverRsp his = noah.play();
    she.join();
    EXPECT_EQ(hers.SerializeAsString(), his.SerializeAsString());
    const auto status = entryOf(hers, mia.uid()).player_info().won_status();
    const int prize = status == VexMatch3::WsWon ? 160 : status == VexMatch3::WsDraw ? 100 : 0;
    EXPECT_EQ(coins(mia), start + prize);

    // A match that ends with the server costs nobody his stake, and one that was played stays paid.
    ASSERT_EQ(mia.ask(Common::GptCoin, 100), CommonRsp::Success);
    ASSERT_EQ(noah.ask(Common::GptCoin, 100), CommonRsp::Success);
    mia.found();
    EXPECT_EQ(coins(mia), start + prize - 100);
    server.restart();
    EXPECT_EQ(RawClient(server, "mia").signIn().user_info().extend_info().balance_status().user_coin(), start + prize);
}

TEST(Play, WhoConnectsAnewSearchesNoMore) {
    TestServer server(fast);
    Player player(server, "player");
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    player.connect();
    ASSERT_TRUE(player.await(Common::KHandshakeRsp));
    EXPECT_FALSE(player.await(Common::KSysNotify, 500)) << "robots come after at most six seconds";
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    EXPECT_TRUE(player.found().matched());
}

TEST(Play, FourSeatsAndComingBack) {
    TestServer server(fast);
    Player player(server, "player");
    ASSERT_EQ(player.ask(Common::GptIntegral, 0, Common::GrmFourPlayers), CommonRsp::Success);
    ASSERT_EQ(player.found().players_size(), 4);
    player.enter();
    ASSERT_TRUE(player.await(Common::KRoomEnterRsp));

    server->dropConnection(player.uid());
    player.connect();
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(player.uid());
    const auto where = player.call<Tessel::GetUserRoomInfoResp>("/tessel.UserStatusService/GetUserRoomInfo", request);
    EXPECT_EQ(where.room_session().game_room_mode(), Common::GrmFourPlayers);
    player.enter();
    const auto frame = player.await(Common::KRoomEnterRsp);
    ASSERT_TRUE(frame);
    EXPECT_EQ(Player::entered(*frame).player_info_list_size(), 4);
}

TEST(Play, CancellingAndGivingUp) {
    TestServer server(fast);
    Player player(server, "player");
    const auto cancel = [&] {
        player.send(Common::KRoomUnmatchReq);
        GameMatchCommon::GameUnmatchRsp reply;
        reply.ParseFromString(player.await(Common::KRoomUnmatchRsp).value().body);
        return reply.rsp_head().code();
    };
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    EXPECT_EQ(cancel(), CommonRsp::Success);
    EXPECT_EQ(cancel(), CommonRsp::CommonErrorNotInRoom);

    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    player.found();
    EXPECT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::CommonErrorUserInGame);
    player.enter();
    player.send(Common::KRoomExitReq);
    Room::ExitRoomRsp reply;
    ASSERT_TRUE(reply.ParseFromString(player.await(Common::KRoomExitRsp).value().body));
    EXPECT_EQ(reply.rsp_head().code(), CommonRsp::CommonErrorNotInRoom) << "it was another match that he left";
    player.exit();
    GameCommon::GameSrvMessage message;
    ASSERT_TRUE(message.ParseFromString(player.await(Common::KRoomSrvNty).value().body));
    VexMatch3::GameOverRsp result;
    ASSERT_TRUE(message.cmd() == GameCommon::MsGameOverBrd && result.ParseFromString(message.data()));
    EXPECT_EQ(entryOf(result, player.uid()).player_info().won_status(), VexMatch3::WsLose);
}

TEST(Play, FriendsMatchAfterMatch) {
    TestServer server(fast);
    Player host(server, "host"), guest(server, "guest");
    const std::string hall = "/game_hall.GameHallService/";
    GameHall::CreateHallRoomReq create;
    create.set_game_play_mode(Common::GptInvitation);
    create.set_game_room_mode(Common::GrmTwoPlayers);
    const auto room = host.call<GameHall::CreateHallRoomResp>(hall + "CreateHallRoom", create).room_basic_info();
    GameHall::JoinHallRoomReq join;
    join.set_room_id(room.room_id());
    EXPECT_EQ(guest.call<GameHall::JoinHallRoomResp>(hall + "JoinHallRoom", join).rsp_head().code(), 0);
    GameHall::KeepPlayingGameReq again;
    again.set_room_id(room.room_id());
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(guest.found().room_session().game_play_type(), Common::GptInvitation);
        guest.enter();
        guest.exit();
        ASSERT_TRUE(guest.await(Common::KRoomExitRsp));
        for (Player* player : {&host, &guest})
            EXPECT_EQ(player->call<GameHall::KeepPlayingGameResp>(hall + "KeepPlayingGame", again).rsp_head().code(),
                      0);
    }
}

}  // namespace
}  // namespace localserver
