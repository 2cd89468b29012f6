/*
 * Tests the socket session from the outside: a RawPeer plays the server, reads the client's frames
 * and sends hand-made ones, while ny_update::Step moves the game's time. The fixture points
 * SocketClient at the peer and replaces sign-in and the app's hooks with recorders. What happens
 * is gathered in the string `events`, so that a whole sequence is compared at once. A usual test
 * calls connect(), takes the handshake and the first heartbeat with next(), and then plays its
 * case.
 */
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <random>

#include "core/hub/part_mgr.h"
#include "core/startup/app_link.h"
#include "net/socket/cmd_to_proto.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "net/socket/session_link.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/match/vex_match3.pb.h"
#include "protocol/social/msg.pb.h"
#include "tests/net/filled_message.h"
#include "tests/support/client.h"
#include "tests/support/log_lines.h"
#include "tests/support/raw_peer.h"

namespace {

using google::protobuf::Message;
using HotFixProject::Manager::NetworkManager;
using nyFramework::ny_update;

/// What the server sends: a frame with a number of its choice.
std::string frameBytes(std::uint32_t cmd, std::uint32_t seq, std::shared_ptr<Message> message = nullptr) {
    SocketPackger frame(cmd, std::move(message));
    // Making a frame takes a number from the counter that the client uses too. Giving it back
    // keeps the client's numbers consecutive, which several tests count on.
    SocketPackger::SEQ--;
    frame.seq = seq;
    return frame.encode();
}

std::string inMatch(GameCommon::Match3SEL cmd, const std::string& data, int code = 0) {
    const auto envelope = std::make_shared<GameCommon::GameSrvMessage>();
    envelope->set_cmd(cmd);
    envelope->set_data(data);
    // With code 0 the envelope has no rsp_head at all, as opposed to a head that says 0.
    if (code) envelope->mutable_rsp_head()->set_code(code);
    return frameBytes(Common::KRoomSrvNty, 0xffffffff, envelope);
}

class Session : public testing::Test, public IPartListener {
  protected:
    struct Sent {
        std::uint32_t command, seq;
        std::string body;
    };

    Session() {
        SocketClient::IP = "127.0.0.1";
        SocketClient::Port = peer.port();
        SessionLink::instance().user = {10001, "tcp-secret", "access-secret"};
        SessionLink::instance().SignIn = [this](const auto& finish) {
            // Answers within the same call. signInWorks chooses the result, and signIns counts the
            // attempts, failed ones included.
            signIns++;
            finish(signInWorks);
        };
        AppLink::instance().isInit = true;
        AppLink::instance().loading = [this](bool open) { loading = open; };
        AppLink::instance().onSignSuc = [this] { events += "check "; };
        PartMgr::AddListener(*this, PartEvent::NET_DISCONNECT);
        PartMgr::AddListener(*this, PartEvent::NET_RECONNECT);
    }
    ~Session() override {
        // The session ends first, while its hooks still work. The instances outlive the test, so
        // they are then emptied of lambdas that refer to this fixture or to a test's locals.
        NetworkManager::OnDestroy();
        AppLink::instance() = {};
        SessionLink::instance() = {};
        PushRoutes::instance() = {};
    }
    void OnPartEvent(PartEvent e, const engine::Data&) override {
        // The fixture listens for two events, so what is not the reconnect is the disconnect.
        events += e == PartEvent::NET_RECONNECT ? "back " : "lost ";
    }

    void connect() {
        NetworkManager::Init();
        ASSERT_TRUE(Client::until([this] { return peer.accept(); }));
    }
    Sent next() {
        std::optional<std::string> bytes;
        // It has to return a value, so it cannot use ASSERT_TRUE; googletest reports the exception
        // as a failure of the test.
        if (!Client::until([&] { return (bytes = peer.frame()).has_value(); })) throw std::runtime_error("no frame");
        // The peer reads the header on its own: command at 4, number at 16.
        const auto number = [&](std::size_t at) {
            std::uint32_t value = 0;
            // Highest byte first: 00 00 03 E9 gives 3 * 256 + 233 = 1001. The cast keeps bytes
            // from 0x80 up from being extended as negative numbers.
            for (std::size_t i = 0; i < 4; i++) value = value << 8 | static_cast<unsigned char>((*bytes)[at + i]);
            return value;
        };
        // The body begins right behind the number, at 16 + 4 = 20.
        return {number(4), number(16), bytes->substr(20)};
    }
    /// Some frames, to let everything arrive.
    static void settle() {
        Client::until([] { return false; }, 50);
    }

    /// Waits for all of it, and a moment longer for what must not come.
    static void expectHeard(const std::string& heard, const std::string& all) {
        // Compares lengths and not contents, so that a wrong text ends the wait as well and is
        // shown by the comparison below.
        Client::until([&] { return heard.size() >= all.size(); });
        settle();
        EXPECT_EQ(heard, all);
    }

    const Client client;
    RawPeer peer;
    int signIns = 0;
    bool signInWorks = true, loading = false;
    std::string events;
};

TEST_F(Session, ShakesHandsAndSendsHeartbeats) {
    connect();
    const Sent handshake = next(), heartbeat = next();
    EXPECT_EQ(handshake.command, Common::KHandshakeReq);
    Proto::Handshake::C2SHandshakeReq request;
    ASSERT_TRUE(request.ParseFromString(handshake.body));
    EXPECT_EQ(request.token(), "tcp-secret");
    EXPECT_EQ(heartbeat.command, Common::KHeartbeatReport);
    EXPECT_EQ(heartbeat.seq, handshake.seq + 1);
    EXPECT_EQ(heartbeat.body, "");

    // Answered heartbeats keep the session; the second silent one shows, the third ends the connection.
    loading = true;
    // loading was set by hand above, so its going back to false shows that the client has handled
    // this reply.
    peer.send(frameBytes(Common::KHeartbeatRsp, heartbeat.seq));
    ASSERT_TRUE(Client::until([this] { return !loading; }));
    // The heartbeat of this step is the first without an answer, and nothing shows yet. Three
    // seconds later the loading screen opens, still without an event, and after another three the
    // loss is reported.
    ny_update::Step(3);
    EXPECT_FALSE(loading);
    next();
    ny_update::Step(3);
    EXPECT_TRUE(loading);
    EXPECT_EQ(events, "");
    ny_update::Step(3);
    EXPECT_EQ(events, "lost ");
}

TEST_F(Session, ComesBackAfterALoss) {
    connect();
    next();
    const Sent heartbeat = next();
    // Lets the first attempt to come back fail, so that the wait before the second one can be
    // measured.
    signInWorks = false;
    NetworkManager::Close();
    EXPECT_EQ(events, "lost ");
    bool answered = false;
    NetworkManager::SendMessage(Common::KRoomMatchReq, nullptr, [&](const auto&) { answered = true; });
    // The attempts are ten seconds apart: 9 seconds are too few, and 9 + 1.1 = 10.1 are enough.
    ny_update::Step(9);
    EXPECT_EQ(signIns, 1);
    signInWorks = true;
    ny_update::Step(1.1f);
    EXPECT_EQ(signIns, 2);
    EXPECT_TRUE(loading);

    ASSERT_TRUE(Client::until([this] { return peer.accept(); }));
    const Sent handshake = next();
    EXPECT_EQ(handshake.command, Common::KHandshakeReq) << "what waited meanwhile is gone";
    // The match request sent during the loss was dropped but had used up heartbeat.seq + 1, so the
    // new handshake bears the number after that.
    EXPECT_EQ(handshake.seq, heartbeat.seq + 2);
    peer.send(frameBytes(Common::KHeartbeatRsp, next().seq));
    ASSERT_TRUE(Client::until([this] { return !loading; }));
    // A return whose sign-in works at once gives "lost check back "; the failed attempt adds a
    // second "lost ".
    EXPECT_EQ(events, "lost lost check back ");
    EXPECT_FALSE(answered);
    // Longer than the wait between two attempts, so a retry left over from the failure would show
    // here.
    ny_update::Step(11);
    EXPECT_EQ(signIns, 2) << "no attempt after the success";
}

TEST_F(Session, NoticesTheServersEndWhenItWrites) {
    connect();
    next(), next();
    peer.hangUp();
    settle();
    EXPECT_EQ(events, "") << "the end of the stream says nothing by itself";
    // The first heartbeat is turned away, the second one finds that out.
    ny_update::Step(3);
    // TCP accepts the first write after the other side has closed, and the refusal comes back
    // later. The pause gives it time to arrive before the next heartbeat is written.
    settle();
    ny_update::Step(3);
    ASSERT_TRUE(Client::until([this] { return events == "lost "; }));

    // As often as the connection breaks, handshakes under way included.
    for (int losses = 2; losses <= 4; losses++) {
        ASSERT_TRUE(Client::until([this] { return peer.accept(); }));
        // Round 3 takes the handshake before the reset, while rounds 2 and 4 break the connection
        // with nothing read.
        if (losses % 2) next();
        peer.reset();
        // One that breaks before it stands is a failed attempt, and the next one is ten seconds away.
        const auto triesAgain = [&] {
            // Small steps, so that a wait of ten seconds passes within about a hundred calls. The
            // first loss brought one sign-in, so after loss n at least n must have been counted.
            ny_update::Step(0.1f);
            return signIns >= losses;
        };
        ASSERT_TRUE(Client::until(triesAgain)) << losses;
    }
    ASSERT_TRUE(Client::until([this] { return peer.accept(); }));
    EXPECT_EQ(next().command, Common::KHandshakeReq);
}

TEST_F(Session, TriesAgainWhileTheServerIsAway) {
    // Nothing is expected to listen on port 1, so the connect fails. The peer's real port is kept
    // for later.
    const int port = std::exchange(SocketClient::Port, 1);
    NetworkManager::Init();
    ASSERT_TRUE(Client::until([this] { return loading; }));
    SocketClient::Port = port;
    // A first connect that fails is tried again within 2.1 seconds, much sooner than a failed
    // return after a loss.
    ny_update::Step(2.1f);
    ASSERT_TRUE(Client::until([this] { return peer.accept(); }));
    EXPECT_EQ(next().command, Common::KHandshakeReq);
    EXPECT_FALSE(loading);
}

TEST_F(Session, IsOverAfterClear) {
    // Neither a retry that waits nor a connect under way may revive it.
    SocketClient::Port = 1;
    NetworkManager::Init();
    ASSERT_TRUE(Client::until([this] { return loading; }));
    // With the right port back, a retry that survived Clear would reach the peer and be seen. The
    // three seconds below are longer than such a retry waits.
    SocketClient::Port = peer.port();
    NetworkManager::Clear();
    ny_update::Step(3);
    settle();
    EXPECT_FALSE(peer.accept());

    NetworkManager::Init();
    NetworkManager::Clear();
    settle();
    // The connect may have got through before Clear, so the result does not matter here. What
    // counts is that no frame follows.
    peer.accept();
    EXPECT_FALSE(peer.frame());
    EXPECT_EQ(events, "");
}

TEST_F(Session, ComesBackWhenItIsClosedBeforeItIsUp) {
    NetworkManager::Init();
    NetworkManager::Close();
    // Two connections come, in any order: the one that was closed at once, and the one that lives.
    EXPECT_TRUE(Client::until([this] {
        // Accepting again whenever the peer is alone gets past the connection that was closed,
        // whichever of the two comes first.
        if (peer.alone()) peer.accept();
        return peer.frame().has_value();
    }));
    // Closing counts as a loss even before the connection stands, and the session signs in and
    // returns without a new Init.
    EXPECT_EQ(events, "lost check back ");
}

TEST_F(Session, BeginningAnewIsNoLoss) {
    connect();
    next();
    // A second Init without Close replaces the connection. The first handshake was taken above, so
    // the one read next belongs to the new connection.
    connect();
    EXPECT_EQ(next().command, Common::KHandshakeReq);
    EXPECT_EQ(events, "");
}

TEST_F(Session, RepliesFindTheirRequests) {
    connect();
    next(), next();
    std::string heard;
    const auto note = [&](const std::shared_ptr<GameMatchCommon::GameMatchRsp>& reply) {
        heard += reply ? std::to_string(reply->rsp_head().code()) + " " : "none ";
        // Throws in the first handler, to show that the session still delivers the replies that
        // follow.
        if (heard == "105 ") throw std::runtime_error("the caller's own mistake");
    };
    for (int i = 0; i < 3; i++)
        NetworkManager::SendMessage<GameMatchCommon::GameMatchRsp>(
            Common::KRoomMatchReq, std::make_shared<GameMatchCommon::GameMatchReq>(), note);
    // The three requests were sent in a row, so the other two have first + 1 and first + 2.
    const std::uint32_t first = next().seq;
    const auto reply = std::make_shared<GameMatchCommon::GameMatchRsp>();
    reply->mutable_rsp_head()->set_code(105);
    peer.send(frameBytes(Common::KRoomMatchRsp, first, reply));
    peer.send(frameBytes(Common::KRoomMatchRsp, first, reply));
    // A push may happen to bear the number of a request, and some replies carry no message.
    peer.send(frameBytes(Common::KSysNotify, first + 1, std::make_shared<Proto::SysNotify::S2CSysNotify>()));
    peer.send(frameBytes(Common::KRoomExitRsp, first + 2));
    // The first reply gives "105 " and its repeat nothing, because the handler is used up. The
    // push is of another type than the request expects and the last reply has no message, so both
    // give "none ".
    expectHeard(heard, "105 none none ");
}

TEST_F(Session, SomebodyElseCanTakeAReply) {
    connect();
    next(), next();
    std::string heard;
    const auto as = [&](const char* name) { return [&heard, name](const auto&) { heard += std::string(name) + " "; }; };
    NetworkManager::SendMessage<GameMatchCommon::GameMatchRsp>(
        Common::KRoomMatchReq, std::make_shared<GameMatchCommon::GameMatchReq>(), as("asker"));
    const std::uint32_t number = next().seq;
    // Replaces the handler that waits under this number: "asker" is not heard any more.
    NetworkManager::AddCallback(number, as("stand-in"));
    NetworkManager::AddCallback(number + 100, as("nobody's"));
    peer.send(frameBytes(Common::KRoomMatchRsp, number, std::make_shared<GameMatchCommon::GameMatchRsp>()));
    expectHeard(heard, "stand-in ");
}

TEST_F(Session, MayBeDestroyedByWhoeverHearsOfIt) {
    // Its connect's result, and a reply with another one behind it.
    bool destroyed = false;
    // Destroys the manager from inside one of its own callbacks, so the code that called the hook
    // must not touch the session afterwards.
    AppLink::instance().loading = [&](bool) {
        NetworkManager::OnDestroy();
        destroyed = true;
    };
    connect();
    ASSERT_TRUE(Client::until([&] { return destroyed; }));
    AppLink::instance().loading = [](bool) {};

    connect();
    next(), next();
    int answers = 0;
    for (int i = 0; i < 2; i++)
        NetworkManager::SendMessage(Common::KRoomMatchReq, nullptr, [&](const auto&) {
            answers++;
            NetworkManager::OnDestroy();
        });
    const std::uint32_t first = next().seq;
    // Both replies go out in one piece, so the second is likely to be waiting already when the
    // first handler destroys the session. It must then be dropped, which leaves answers at 1.
    peer.send(frameBytes(Common::KRoomMatchRsp, first) + frameBytes(Common::KRoomMatchRsp, first + 1));
    ASSERT_TRUE(Client::until([&] { return answers > 0; }));
    settle();
    EXPECT_EQ(answers, 1);
}

TEST_F(Session, HandlesTenFramesAtOnceHoweverTheyAreCut) {
    connect();
    std::vector<int> codes;
    PushRoutes::instance().onGame(GameCommon::MsBlockMoveRsp,
                                  [&](auto, const auto&, int code) { codes.push_back(code); });
    std::string bytes;
    for (int i = 1; i <= 15; i++) bytes += inMatch(GameCommon::MsBlockMoveRsp, "", i);
    next(), next();
    // Byte by byte, so that the cuts fall inside the 20-byte header as well as inside the body.
    for (const char byte : bytes.substr(0, 50)) {
        peer.send(std::string_view(&byte, 1));
        ny_update::Step(0);
    }
    settle();
    // How many frames the 50 bytes complete depends on their size, but with 20 bytes of header
    // each it is two at most. At least 13 remain: ten for one step and the rest for the next.
    const std::size_t before = codes.size();
    peer.send(bytes.substr(50));
    // Lets the bytes arrive without running a frame, which would already handle some of them.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    ny_update::Step(0);
    EXPECT_EQ(codes.size(), before) << "what is read in one frame is handled in the next";
    ny_update::Step(0);
    EXPECT_EQ(codes.size(), before + 10);
    ny_update::Step(0);
    EXPECT_EQ(codes.size(), 15u);
    EXPECT_TRUE(std::ranges::is_sorted(codes));
}

TEST_F(Session, RoutesPushes) {
    connect();
    const LogLines log;
    std::string heard;
    PushRoutes& routes = PushRoutes::instance();
    using namespace Proto::SysNotify;
    routes.onNotice(GameNty, 1, [&](const SingleSysNotify& notice) {
        heard += "match ";
        // The content "\xff" cannot be decoded, so this throws and "never" is not added. The
        // notices behind it in the batch must still be delivered.
        decode<GameMatchCommon::GameMatchResult>(notice.content());
        heard += "never";
    });
    routes.onNotice(UserInfoUpdateNty, 2, [&](const auto&) { heard += "logout "; });
    routes.onNotice(ActivityNty, [&](const auto& notice) { heard += std::to_string(notice.classify()) + " "; });
    routes.onChat = [&](const auto& message) { heard += message ? "chat " : "none"; };
    const auto game = [&](GameCommon::Match3SEL cmd, const auto& message, int code) {
        heard += std::to_string(cmd) + (message ? "m" : "") + std::to_string(code) + " ";
    };
    for (const auto cmd : {GameCommon::MsTestSpecialRsp, GameCommon::MsGameStartBrd, GameCommon::MsPlayerStatusBrd})
        routes.onGame(cmd, game);

    const auto batch = std::make_shared<S2CSysNotify>();
    const std::pair<unsigned, unsigned> kinds[] = {{13, 1}, {13, 11}, {12, 1}, {20, 7}, {22, 1}, {22, 2}};
    // The pairs 13/1, 20/7 and 22/2 find a handler and give "match ", "7 " and "logout ". The
    // others, 13/11, 12/1 and 22/1, have none and pass silently.
    for (const auto& [biz, classify] : kinds) {
        SingleSysNotify& notice = *batch->add_notify_list();
        notice.set_biz(biz);
        notice.set_classify(classify);
        notice.set_content("\xff");
    }
    peer.send(frameBytes(Common::KSysNotify, 0xffffffff, batch));
    peer.send(frameBytes(Common::KEventsNotify, 0xffffffff, std::make_shared<Proto::Msg::Msg>()));
    peer.send(inMatch(GameCommon::MsGameStartBrd, ""));
    peer.send(inMatch(GameCommon::MsGameStartBrd, "\xff", 111));
    peer.send(inMatch(GameCommon::MsTestSpecialRsp, "", 5));
    peer.send(inMatch(GameCommon::MsTestSpecialRsp, ""));
    peer.send(inMatch(GameCommon::MsPlayerStatusBrd, "", 5));
    peer.send(inMatch(GameCommon::MsPlayerStatusBrd, "x"));
    // A game entry is the command, "m" if there is a message, and the code: "128111" is command
    // 128 without a message and with code 111. The special reply with code 5 reaches nobody, so 8
    // appears once. Command 136 has no known message type, yet its codes 5 and 0 are passed on.
    expectHeard(heard, "match 7 logout chat 128m0 128111 8m0 1365 1360 ");
    EXPECT_EQ(log.count("Can not found MsPlayerStatusBrd in CmdToProto"), 1);
}

TEST_F(Session, WritesEverythingToASlowServer) {
    connect();
    next(), next();
    const auto message = std::make_shared<VexMatch3::InGameChatReq>();
    fill(*message);
    const auto room = std::make_shared<RoomCommon::RoomSession>();
    room->set_room_id(7);
    SessionLink::instance().room = [&] { return room; };
    constexpr int count = 1500;
    const auto big = std::make_shared<GameCommon::GameSrvMessage>();
    // 1500 messages of 5000 bytes make 7.5 million bytes before the peer reads any of them, so the
    // client cannot count on the socket taking everything at once.
    big->set_data(std::string(5000, 'x'));
    Loger::isDebug = false;
    for (int i = 0; i < count; i++) NetworkManager::SendMessage(Common::KRoomSrvReq, big);
    NetworkManager::SendGameMsg(GameCommon::MsInGameChatReq, message);
    for (int i = 0; i < 5; i++) ny_update::Step(0);

    std::uint32_t last = next().seq;
    // Starts at 1 because the first message was taken above. Consecutive numbers prove that none
    // was lost, repeated or moved.
    for (int i = 1; i < count; i++) ASSERT_EQ(next().seq, ++last);
    const Sent sent = next();
    EXPECT_EQ(sent.seq, last + 2) << "the inner message takes a number too";
    GameCommon::GameSrvMessage envelope;
    ASSERT_TRUE(envelope.ParseFromString(sent.body));
    EXPECT_EQ(envelope.cmd(), GameCommon::MsInGameChatReq);
    EXPECT_EQ(envelope.room_session().room_id(), 7);
    EXPECT_FALSE(envelope.has_rsp_head());
    EXPECT_EQ(envelope.data(), message->SerializeAsString());
}

TEST_F(Session, SurvivesBrokenFrames) {
    Loger::isDebug = false;
    // A fixed seed, so that a failure can be repeated with the same standard library.
    std::mt19937 random(20220817);
    // Gives 0 to end - 1, so end must not be 0. The frames meet this, since they have at least a
    // header.
    const auto below = [&](std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(random); };
    std::vector<std::string> whole;
    const auto add = [&](std::uint32_t cmd, std::shared_ptr<Message> message) {
        fill(*message);
        whole.push_back(frameBytes(cmd, 0xffffffff, message));
    };
    add(Common::KSysNotify, std::make_shared<Proto::SysNotify::S2CSysNotify>());
    add(Common::KRoomMatchRsp, std::make_shared<GameMatchCommon::GameMatchRsp>());
    add(Common::KRoomEnterRsp, std::make_shared<Room::EnterRoomRsp>());
    add(Common::KEventsNotify, std::make_shared<Proto::Msg::Msg>());
    VexMatch3::Match3Context context;
    fill(context);
    whole.push_back(inMatch(GameCommon::MsRoundStartBrd, context.SerializeAsString()));

    std::deque<SocketPackger> toSend, received;
    int lost = 0;
    for (int round = 0; round < 300; round++) {
        // Uses the socket without NetworkManager, so a broken connection is not followed by
        // sign-in and retry, and each round starts with a new one.
        SocketClient socket(toSend, received);
        socket.onDisConnect = [&] { lost++; };
        socket.ConnectServer();
        ASSERT_TRUE(Client::until([&] { return peer.accept(); }));
        ASSERT_TRUE(Client::until([&] { return !socket.IsDisconnect(); }));
        for (int i = 0; i < 20; i++) {
            std::string frame = whole[below(whole.size())];
            // Damages up to three bytes and leaves some frames whole, so that good ones also
            // follow bad ones in the same stream.
            for (std::size_t hits = below(4); hits > 0; hits--)
                frame[below(frame.size())] = static_cast<char>(random());
            // One frame in ten loses at least its last byte, which makes the reader take the start
            // of the next frame for the missing part.
            if (below(10) == 0) frame.resize(below(frame.size()));
            peer.send(frame);
        }
        for (int i = 0; i < 4; i++) ny_update::Step(0);
        // The inner message of an envelope is decoded in SendToGame and not by the socket, so it
        // needs a run of its own on what got through.
        for (const SocketPackger& frame : received)
            if (const auto envelope = std::dynamic_pointer_cast<GameCommon::GameSrvMessage>(frame.proto)) try {
                    CmdToProto::SendToGame(*envelope);
                } catch (const std::exception&) {
                    // The session logs it.
                }
        received.clear();
    }
    // Guards the test itself: with few broken connections out of 300, the damage would be too mild
    // to prove much.
    EXPECT_GT(lost, 100) << "most rounds should break the connection";
}

TEST_F(Session, LogsNoToken) {
    const LogLines log;
    connect();
    next(), next();
    NetworkManager::Close();
    settle();
    // An almost empty log would pass the search below without proving anything.
    EXPECT_GT(log.lines().size(), 10u);
    // Both tokens of the fixture contain "secret", so one search finds either.
    for (const auto& line : log.lines()) EXPECT_EQ(line.text.find("secret"), std::string::npos) << line.text;
}

}  // namespace
