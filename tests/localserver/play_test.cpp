/*
 * Plays whole matches against a test server and checks matchmaking, stakes, rewards, reconnecting
 * and private duel rooms. A Player asks for a match, takes the room session from the notice that
 * one was found, and then enters, moves or leaves with that session, so found has to come before
 * those calls. Notices arrive in order on one socket, and waiting for one kind discards those
 * before it, which makes the order of the waits part of each test. DuelRoom adds a host, a guest
 * and the calls for a room of their own, where open must precede whatever uses the room.
 */
#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "board/rules/moves.h"
#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/match/tessel.pb.h"
#include "protocol/social/event.pb.h"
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
        // Before another sign-in makes its token an old one.
        EXPECT_TRUE(await(Common::KHandshakeRsp));
    }

    // Gives -1 when no reply comes or it cannot be read, so that silence is not mistaken for
    // Success.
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

    // The content of the next notice of this kind; others before it are dropped.
    template <class Content>
    Content noticed(int classify) {
        Content content;
        // The loop ends when no further notice arrives in time. The test is then marked as failed,
        // but an empty content is returned and the caller goes on.
        while (const auto frame = await(Common::KSysNotify)) {
            Proto::SysNotify::S2CSysNotify notification;
            EXPECT_TRUE(notification.ParseFromString(frame->body));
            const Proto::SysNotify::SingleSysNotify& item = notification.notify_list(0);
            // What is skipped here is gone for good: whoever needs two kinds of notice must wait
            // for them in the order in which they are sent.
            if (static_cast<int>(item.classify()) != classify) continue;
            EXPECT_TRUE(content.ParseFromString(item.content()));
            return content;
        }
        ADD_FAILURE() << "no notice " << classify;
        return content;
    }

    // Keeps the session for enter, exit and move. A later match replaces it, so those calls always
    // mean the match found last.
    GameMatchCommon::GameMatchResult found() {
        auto result = noticed<GameMatchCommon::GameMatchResult>(Proto::SysClassifyGameNty::GncMatchResultNty);
        session_ = result.room_session();
        return result;
    }

    // Enters and plays until the match is over.
    VexMatch3::GameOverRsp play() {
        VexMatch3::GameOverRsp result;
        // True from sending a move until the match sends its next message. It keeps a second board
        // that arrives in the meantime from causing a second move.
        bool moving = false;
        enter();
        // If nothing more arrives within the wait, the result goes back empty, and entryOf will
        // find no entry in it.
        while (const auto frame = receive(20000)) {
            if (frame->command == Common::KRoomEnterRsp) {
                const auto context = entered(*frame);
                // Nothing is sent while a move is unanswered, while it is somebody else's turn, or
                // when this player has no moves left.
                if (moving || context.current_uid() != uid() || left(context) == 0) continue;
                move(context);
                moving = true;
                continue;
            }
            GameCommon::GameSrvMessage message;
            // Both the answers to one's own requests and the messages sent unasked carry the
            // course of the match; other frames are passed over.
            if (frame->command != Common::KRoomSrvNty && frame->command != Common::KRoomSrvRsp) continue;
            EXPECT_TRUE(message.ParseFromString(frame->body));
            EXPECT_EQ(message.rsp_head().code(), 0);
            if (message.cmd() == GameCommon::MsGameOverBrd) {
                EXPECT_TRUE(result.ParseFromString(message.data()));
                return result;
            }
            // Any other message may mean a changed board or turn. Instead of following the
            // changes, the player enters again and gets the whole state anew.
            moving = false;
            enter();
        }
        return result;
    }

    // Only sends. The reply is left to the caller, since play reads it in its own loop while tests
    // wait for it directly.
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

    // The state is packed twice: the reply holds the context as bytes, which are parsed in a
    // second step.
    static VexMatch3::Match3Context entered(const Frame& frame) {
        Room::EnterRoomRsp reply;
        VexMatch3::Match3Context context;
        EXPECT_TRUE(reply.ParseFromString(frame.body) && context.ParseFromString(reply.context()));
        return context;
    }

  private:
    // The moves that remain to this player. Without an entry of his own the answer is 0, and play
    // then makes no move.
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
        // With no move possible on the board, a check for deadlock is requested in place of a
        // move, and the envelope goes without data. This also guards the access to moves[0] below.
        envelope.set_cmd(moves.empty() ? GameCommon::MsCheckDeadlockReq : GameCommon::MsBlockMoveReq);
        if (!moves.empty()) {
            VexMatch3::BlaockMoveReq move;
            *move.mutable_first_block() = Game::block_at(moves[0].from);
            *move.mutable_second_block() = Game::block_at(moves[0].to);
            envelope.set_data(move.SerializeAsString());
        }
        send(Common::KRoomSrvReq, envelope.SerializeAsString());
    }

    // Empty until found has been called.
    RoomCommon::RoomSession session_;
};

// Given to the servers of the tests that play or wait for a match. The test that draws robots
// directly does without it.
constexpr int fast = 30;

// The reference points into result, which must outlive it. For an unknown uid it is the shared
// default entry, with a score of 0 and no rewards, so the checks fail without a crash.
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
    // Unequal flags mean that exactly one of the two is a robot.
    EXPECT_NE(match.players(0).robot(), match.players(1).robot());

    const VexMatch3::GameOverRsp result = player.play();
    ASSERT_EQ(result.rank_reward_size(), 2);
    EXPECT_GT(entryOf(result, player.uid()).player_info().score(), 0);
    // What the result promises is what the account got.
    int coins = 0, stars = 0;
    // The list may hold several items of one type, so they are added up before the comparison.
    for (const Common::RewardItem& item : entryOf(result, player.uid()).reward_list()) {
        if (item.type() == Common::KCoin) coins += item.count();
        if (item.type() == Common::KStar) stars += item.count();
    }
    const Common::UserInfo after = player.signIn().user_info();
    EXPECT_EQ(after.extend_info().balance_status().user_coin(),
              before.extend_info().balance_status().user_coin() + coins);
    // The account is new, so its total of stars equals what this one match gave.
    EXPECT_EQ(after.extend_info().game_status().starts_earned(), stars);
    EXPECT_GT(stars, 0);
    EXPECT_EQ(after.extend_info().game_status().game_played(), 1);
}

TEST(Play, TwoPeopleForCoins) {
    TestServer server(fast);
    Player mia(server, "mia"), noah(server, "noah");
    EXPECT_EQ(mia.ask(Common::GptCoin, 70), CommonRsp::RequestReject);
    // The two refusals differ: a stake of 70 is rejected as a request, while 5000 is refused for
    // lack of money.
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
    // Read after the match was found, when the stake of 100 is already gone. Someone who had 1000
    // coins starts here at 900.
    const int start = coins(mia);
    VexMatch3::GameOverRsp hers;
    // Each play call blocks until the match is over and needs the rival's moves to get there, so
    // the two must run at the same time. The result she gets may be read only after join.
    std::thread she([&] { hers = mia.play(); });
    const VexMatch3::GameOverRsp his = noah.play();
    she.join();
    EXPECT_EQ(hers.SerializeAsString(), his.SerializeAsString());
    const auto status = entryOf(hers, mia.uid()).player_info().won_status();
    // The winner receives 160 of the 200 staked, a gain of 60; a draw returns the stake of 100,
    // and a loser gets nothing. From 900 that makes 1060, 1000 or 900.
    const int prize = status == VexMatch3::WsWon ? 160 : status == VexMatch3::WsDraw ? 100 : 0;
    EXPECT_EQ(coins(mia), start + prize);

    // A match that ends with the server costs nobody his stake, and one that was played stays paid.
    ASSERT_EQ(mia.ask(Common::GptCoin, 100), CommonRsp::Success);
    ASSERT_EQ(noah.ask(Common::GptCoin, 100), CommonRsp::Success);
    mia.found();
    // The stake is taken by the time the match is announced, not when it ends.
    EXPECT_EQ(coins(mia), start + prize - 100);
    server.restart();
    // The same device name leads to the same account. The 100 of the interrupted match are back,
    // and the prize of the finished one is neither lost nor paid twice.
    EXPECT_EQ(RawClient(server, "mia").signIn().user_info().extend_info().balance_status().user_coin(), start + prize);
}

TEST(Play, WhoConnectsAnewSearchesNoMore) {
    TestServer server(fast);
    Player player(server, "player");
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    // A new connection in the middle of a search. The search must end with the old one, or a match
    // would be announced during the wait below.
    player.connect();
    ASSERT_TRUE(player.await(Common::KHandshakeRsp));
    EXPECT_FALSE(player.await(Common::KSysNotify, 500)) << "robots come after at most six seconds";
    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    EXPECT_TRUE(player.found().matched());
}

TEST(Play, RivalsStandNearThePlayer) {
    TestServer server;
    World& world = server->world();
    // The test works on the server's own world, so it holds the lock for as long as it reads and
    // changes it.
    const std::lock_guard lock(world.mutex);
    const std::int64_t player = accountOf(world, "player", "de");
    for (const int experience : {0, 120, 900, 1740}) {
        world.database.run("UPDATE accounts SET exp = ? WHERE uid = ?", experience, player);
        // Collected anew for each level of experience, over 30 draws of three.
        std::set<std::int64_t> seen;
        for (int round = 0; round < 30; ++round) {
            const auto robots = drawRobots(world, 3, {player});
            // A set drops duplicates, so a size of 3 proves that no robot was drawn twice in one
            // round.
            EXPECT_EQ(std::set(robots.begin(), robots.end()).size(), 3);
            seen.insert(robots.begin(), robots.end());
        }
        EXPECT_GT(seen.size(), 3) << "not always the same ones";
        // Every robot seen has to lie within 240 points: for a player with 900 that means from 660
        // to 1140, and for a beginner with 0 at most 240.
        for (const std::int64_t robot : seen)
            EXPECT_LE(std::abs(cardOf(world, robot)->level_info().exp() - experience), 240) << experience;
    }
}

TEST(Play, FourSeatsAndComingBack) {
    TestServer server(fast);
    Player player(server, "player");
    ASSERT_EQ(player.ask(Common::GptIntegral, 0, Common::GrmFourPlayers), CommonRsp::Success);
    ASSERT_EQ(player.found().players_size(), 4);
    player.enter();
    ASSERT_TRUE(player.await(Common::KRoomEnterRsp));

    // The match has to outlive the connection. The session from found is still kept, so entering
    // again works without a new notice.
    server->dropConnection(player.uid());
    player.connect();
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(player.uid());
    const auto where = player.call<Tessel::GetUserRoomInfoResp>("/tessel.UserStatusService/GetUserRoomInfo", request);
    // The server can also tell where the player belongs, for a phone that has forgotten it.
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
    // The first call has ended the search, so nothing is left to cancel.
    EXPECT_EQ(cancel(), CommonRsp::CommonErrorNotInRoom);

    ASSERT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::Success);
    player.found();
    // Once a match is found, a second search is refused until the first match is over.
    EXPECT_EQ(player.ask(Common::GptIntegral, 0), CommonRsp::CommonErrorUserInGame);
    player.enter();
    // Sent without a body, so it names no room. It must leave the running match alone, which the
    // proper exit below then ends.
    player.send(Common::KRoomExitReq);
    Room::ExitRoomRsp reply;
    ASSERT_TRUE(reply.ParseFromString(player.await(Common::KRoomExitRsp).value().body));
    EXPECT_EQ(reply.rsp_head().code(), CommonRsp::CommonErrorNotInRoom) << "it was another match that he left";
    player.exit();
    GameCommon::GameSrvMessage message;
    ASSERT_TRUE(message.ParseFromString(player.await(Common::KRoomSrvNty).value().body));
    VexMatch3::GameOverRsp result;
    ASSERT_TRUE(message.cmd() == GameCommon::MsGameOverBrd && result.ParseFromString(message.data()));
    // Leaving counts as a defeat, and the one who left is still told the result.
    EXPECT_EQ(entryOf(result, player.uid()).player_info().won_status(), VexMatch3::WsLose);
}

// Two people with a room of their own for one duel after the other.
struct DuelRoom : testing::Test {
    template <class Reply, class Request>
    static Reply call(RawClient& who, const char* rpc, const Request& request) {
        return who.call<Reply>(std::string("/game_hall.GameHallService/") + rpc, request);
    }

    // Keeps the room that join, keepPlaying and data refer to, so it has to be called first.
    void open() {
        GameHall::CreateHallRoomReq create;
        create.set_game_play_mode(Common::GptInvitation);
        create.set_game_room_mode(Common::GrmTwoPlayers);
        room = call<GameHall::CreateHallRoomResp>(host, "CreateHallRoom", create).room_basic_info();
    }
    int join(RawClient& who) const {
        GameHall::JoinHallRoomReq join;
        join.set_room_id(room.room_id());
        return call<GameHall::JoinHallRoomResp>(who, "JoinHallRoom", join).rsp_head().code();
    }
    // Names no room, and is always sent by the host, whose room the server finds by itself.
    int invite(std::int64_t uid) {
        GameHall::InvitePlayerReq request;
        request.set_to_id(uid);
        return call<GameHall::InvitePlayerRsp>(host, "InvitePlayer", request).rsp_head().code();
    }
    int keepPlaying(RawClient& who) const {
        GameHall::KeepPlayingGameReq again;
        again.set_room_id(room.room_id());
        return call<GameHall::KeepPlayingGameResp>(who, "KeepPlayingGame", again).rsp_head().code();
    }
    GameHallCommon::InviteRoomData data() {
        GameHall::GetRoomDataReq request;
        request.set_room_id(room.room_id());
        return call<GameHall::GetRoomDataResp>(host, "GetRoomData", request).room_data().invite();
    }

    // The server comes first, since both players connect to it while they are being built.
    TestServer server{fast};
    Player host{server, "host"}, guest{server, "guest"};
    GameHallCommon::HallRoomInfo room;
};

TEST_F(DuelRoom, BothHearWhoIsReadyForTheNextMatch) {
    open();
    EXPECT_EQ(invite(guest.uid()), 0);
    EXPECT_EQ(join(guest), 0);
    // The first match follows from the guest's joining, the second from both saying at the end of
    // the first round that they play on.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(host.found().room_session().game_play_type(), Common::GptInvitation);
        const auto where = call<GameHall::ReBackToHallResp>(host, "ReBackToHall", GameHall::ReBackToHallReq());
        EXPECT_EQ(where.player_status(), Common::PsInHallRoom) << "the room waits for the end of the match";
        guest.found();
        // Entering and leaving at once is the quickest way to end a match without playing it.
        guest.enter();
        guest.exit();
        // The next request must not overtake the end of the match, so the answer to the exit is
        // awaited.
        ASSERT_TRUE(guest.await(Common::KRoomExitRsp));
        for (Player* player : {&host, &guest}) {
            EXPECT_EQ(keepPlaying(*player), 0);
            // Each declaration reaches both players, the one who made it included, which gives
            // four notices a round. Both are read before the other player declares himself, so it
            // is clear whose they are.
            for (Player* other : {&host, &guest})
                EXPECT_EQ(other->noticed<GameHallCommon::RoomUserInfo>(Proto::SysClassifyGameNty::GncGameUserRejoinRoom)
                              .user_basic_info()
                              .uid(),
                          player->uid());
        }
    }
}

TEST_F(DuelRoom, CountsForNothing) {
    // The whole record as text, so that a change in any of its fields shows, not just in those one
    // thought of.
    const auto standing = [](Player& player) { return player.signIn().user_info().ShortDebugString(); };
    {
        const std::lock_guard lock(server->world().mutex);
        // With streaks of 2, a win would raise them and a defeat would reset them. From 0 a defeat
        // could pass unnoticed. The update has no condition and applies to all accounts.
        server->world().database.run("UPDATE accounts SET streak = 2, longest_streak = 2");
    }
    const std::string host_before = standing(host), guest_before = standing(guest);
    open();
    EXPECT_EQ(invite(guest.uid()), 0);
    EXPECT_EQ(join(guest), 0);
    host.found();
    guest.found();
    guest.enter();
    // The guest gives up, so one side has won and the other lost, and neither may find a trace of
    // it.
    guest.exit();
    ASSERT_TRUE(guest.await(Common::KRoomExitRsp));
    EXPECT_EQ(standing(host), host_before);
    EXPECT_EQ(standing(guest), guest_before);
}

TEST_F(DuelRoom, IsForWhomItsHostHasInvited) {
    open();
    Player stranger(server, "stranger");
    EXPECT_EQ(invite(guest.uid()), 0);
    // The stranger has the right room number and still hears that there is no such room. The
    // answer is the same after the guest has joined, so it betrays nothing.
    EXPECT_EQ(join(stranger), CommonRsp::CommonErrorRoomNotExist) << "whatever number he guesses";
    EXPECT_EQ(join(guest), 0);
    EXPECT_EQ(join(stranger), CommonRsp::CommonErrorRoomNotExist);
    // The host never joined his own room but counts as a member from the start.
    for (RawClient* member : {&host, &guest}) EXPECT_EQ(join(*member), CommonRsp::CommonErrorUserIsExistInRoom);
}

TEST_F(DuelRoom, ItsCountdownEndsEverySearch) {
    open();
    EXPECT_EQ(invite(guest.uid()), 0);
    // The host goes on looking for a coin match while his room waits for the guest.
    ASSERT_EQ(host.ask(Common::GptCoin, 100), CommonRsp::Success);
    EXPECT_EQ(join(guest), 0);
    EXPECT_EQ(guest.ask(Common::GptCoin, 100), CommonRsp::CommonErrorUserInGame);
    // A coin match would come first here if the host's search had survived, and its play type
    // would give it away.
    for (Player* player : {&host, &guest})
        EXPECT_EQ(player->found().room_session().game_play_type(), Common::GptInvitation);
}

TEST_F(DuelRoom, ARobotComesWhenInvitedAndPlaysOn) {
    open();
    // No join is sent for the robot; the invitation alone is enough to bring about a match.
    EXPECT_EQ(invite(first_robot), 0);
    for (int round = 0; round < 2; ++round) {
        const auto match = host.found();
        ASSERT_EQ(match.players_size(), 2);
        EXPECT_EQ(match.players(1).user().uid(), first_robot);
        host.enter();
        host.exit();
        ASSERT_TRUE(host.await(Common::KRoomExitRsp));
        // Only the host declares himself, and the next match still comes, so the robot agrees on
        // its own. After the last round it remains tied to this room.
        EXPECT_EQ(keepPlaying(host), 0);
    }
    // He is at one place only.
    GameHall::CreateHallRoomReq create;
    create.set_game_play_mode(Common::GptInvitation);
    create.set_game_room_mode(Common::GrmTwoPlayers);
    call<GameHall::CreateHallRoomResp>(guest, "CreateHallRoom", create);
    // Written out because invite speaks for the host, and here the guest has to ask from a second
    // room.
    GameHall::InvitePlayerReq request;
    request.set_to_id(first_robot);
    EXPECT_NE(call<GameHall::InvitePlayerRsp>(guest, "InvitePlayer", request).rsp_head().code(), 0);
}

TEST_F(DuelRoom, AnInvitationWaitsForWhoIsAway) {
    open();
    EXPECT_EQ(invite(guest.uid()), 0);
    // The guest has an open socket and hears of the invitation straight away.
    EXPECT_EQ(
        guest.noticed<GameHallCommon::HallRoomInfo>(Proto::SysClassifyGameNty::GncGameInvitationInformNty).room_id(),
        room.room_id());
    RawClient away(server, "away");
    // Signed in but not connected, so the account exists and yet no notice can reach it.
    away.signIn();
    EXPECT_EQ(invite(away.uid()), 0);
    Event::GetHistoryEventMsgReq request;
    request.set_page(1);
    request.set_page_size(100);
    const auto missed = [&](RawClient& who) {
        return who.call<Event::GetHistoryEventMsgRsp>("/event.EventsOuterService/GetHistoryEventsMsg", request);
    };
    // The invitation is kept in the history instead, and reading it does not remove it, as the
    // repeated calls show.
    ASSERT_EQ(missed(away).msg_list_size(), 1);
    EXPECT_EQ(missed(away).msg_list(0).content_type(), Proto::Msg::InviteRoom);
    EXPECT_EQ(missed(away).msg_list(0).content(), "{\"room_id\":\"" + room.room_id() + "\"}");
    EXPECT_EQ(missed(guest).msg_list_size(), 0) << "he has heard it already";
}

TEST_F(DuelRoom, WhoStaysAwayLeaves) {
    open();
    EXPECT_EQ(invite(guest.uid()), 0);
    EXPECT_EQ(join(guest), 0);
    server->dropConnection(guest.uid());
    // Six minutes, 360000 milliseconds, are longer than the room keeps a place for someone without
    // a connection.
    server.wind(6 * 60000);
    EXPECT_EQ(host.noticed<GameHallCommon::RoomUserInfo>(Proto::SysClassifyGameNty::GncGameUserLeaveRoom)
                  .user_basic_info()
                  .uid(),
              guest.uid());
    // Only the host is left.
    EXPECT_EQ(data().room_user_info_size(), 1);
    // And with its owner the room.
    guest.connect();
    ASSERT_TRUE(guest.await(Common::KHandshakeRsp));
    // The one invitation still holds after the guest was dropped from the room, so no new one is
    // sent.
    EXPECT_EQ(join(guest), 0);
    server->dropConnection(host.uid());
    server.wind(6 * 60000);
    // The content is of no interest; the call itself fails the test if the release is not
    // announced.
    guest.noticed<Proto::SysClassifyGameNty::RoomReleaseNty>(Proto::SysClassifyGameNty::GncGameHallReleaseNty);
    EXPECT_EQ(join(guest), CommonRsp::CommonErrorRoomNotExist);
}

}  // namespace
}  // namespace localserver
