/*
 * Starts servers on their own and checks them from outside through RawClient or plain sockets, and
 * in places through the server's world and its list of faults. The tests cover accounts and
 * sessions, broken input, ordered faults, shutdown, the HTTP port and starts that must fail.
 * Random input comes from fixed seeds, and an ordinary request afterwards proves that the server
 * still works. Since await() drops the frames before the one it looks for, the order of two awaits
 * is itself a check. The failing starts build a LocalServer directly and expect an exception.
 */
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>
#include <utility>

#include "localserver/players/accounts.h"
#include "localserver/services/services.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/socket/handshake.pb.h"
#include "protocol/socket/sys_classify_user_info_update.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "tests/localserver/raw_client.h"

namespace localserver {
namespace {

TEST(Server, KeepsAnAccountForEachDevice) {
    TestServer server;
    RawClient mia(server, "mia"), noah(server, "noah");
    const std::int64_t first = mia.signIn().uid();
    EXPECT_GT(first, 0);
    EXPECT_EQ(mia.signIn().user_info().basic_info().uid(), first);
    EXPECT_NE(noah.signIn().uid(), first);

    // The client copied its settings when it was made, so connecting again also relies on the
    // restarted server keeping its game port.
    server.restart();
    mia.connect();  // with the token from before
    EXPECT_TRUE(mia.await(Common::KHandshakeRsp));
    mia.send(Common::KHeartbeatReport);
    EXPECT_TRUE(mia.await(Common::KHeartbeatRsp));
    // This client is new and holds no token, so the device's name alone must lead back to the
    // account.
    EXPECT_EQ(RawClient(server, "mia").signIn().uid(), first);
}

// Without signIn() the handshake carries an empty token. The refusal is a proper handshake answer
// with a code, and the heartbeat after it must get nothing.
TEST(Server, RefusesWhoIsNotSignedIn) {
    TestServer server;
    RawClient stranger(server, "stranger");
    stranger.connect();
    const auto answer = stranger.receive();
    ASSERT_TRUE(answer);
    Proto::Handshake::S2CHandshakeRsp reply;
    ASSERT_TRUE(reply.ParseFromString(answer->body));
    EXPECT_EQ(reply.rsp_head().code(), CommonRsp::TokenInvalid);
    stranger.send(Common::KHeartbeatReport);
    EXPECT_FALSE(stranger.receive(300));
}

// Repetition is the point: a token made just as the second changes must open its session too, and
// a single try would seldom meet that moment.
TEST(Server, OpensASessionWheneverItWasMade) {
    constexpr int Speed = 1000, Sessions = 500;
    TestServer server(Speed);
    World& world = server->world();
    // The test works on the world directly while the server is running, so it has to hold the
    // world's mutex itself for the whole loop.
    const std::lock_guard lock(world.mutex);
    const std::int64_t mia = accountOf(world, "mia", "de");
    for (int i = 0; i < Sessions; ++i) {
        const std::string token = makeSessionToken(world, mia);
        ASSERT_TRUE(opensSession(world, mia, token)) << "the second has changed while it was made";
    }
}

TEST(Server, LetsAnAccountPlayInOnePlaceOnly) {
    TestServer server;
    RawClient first(server, "mia"), second(server, "mia");
    for (RawClient* client : {&first, &second}) {
        client->signIn();
        // The times in the handshakes decide who is the newer one: 2000 beats 1000, so the first
        // client is told that its account now plays elsewhere.
        client->connect(client == &first ? 1000 : 2000);
        ASSERT_TRUE(client->await(Common::KHandshakeRsp));
    }
    const auto notice = first.await(Common::KSysNotify);
    ASSERT_TRUE(notice);
    Proto::SysNotify::S2CSysNotify batch;
    ASSERT_TRUE(batch.ParseFromString(notice->body));
    ASSERT_EQ(batch.notify_list_size(), 1);
    EXPECT_EQ(batch.notify_list(0).biz(), Proto::SysNotify::UserInfoUpdateNty);
    EXPECT_EQ(batch.notify_list(0).classify(), Proto::SysClassifyUserInfoUpdate::UiucAccount);

    // The first client comes back with its old time, 1000 against 2000. It gets its handshake
    // answer but no further frame, and the second client must keep its place.
    first.connect(1000);
    ASSERT_TRUE(first.await(Common::KHandshakeRsp));
    EXPECT_FALSE(first.receive()) << "this one was only late";
    second.send(Common::KHeartbeatReport);
    EXPECT_TRUE(second.await(Common::KHeartbeatRsp));
}

TEST(Server, SurvivesBrokenFrames) {
    TestServer server;
    RawClient good(server, "good"), bad(server, "bad");
    good.signIn();
    good.connect();
    ASSERT_TRUE(good.await(Common::KHandshakeRsp));
    bad.signIn();

    const std::uint32_t commands[] = {
        Common::KHandshakeReq, Common::KRoomMatchReq, Common::KRoomUnmatchReq, Common::KRoomEnterReq,
        Common::KRoomExitReq,  Common::KRoomSrvReq,   Common::KRoomSrvNty,     0xffffffff};
    // The seed is fixed, so a failing run can be repeated with the same bytes.
    std::mt19937 random(7);
    for (int round = 0; round < 100; ++round) {
        // Connecting anew drops the last connection, so garbage from one round can't swallow the
        // frames of the next.
        bad.connect();
        for (const std::uint32_t command : commands) {
            std::string body(random() % 30, '\0');
            // About three of four bytes stay below 32, where the protobuf tags of the first fields
            // lie: 10, for example, opens field 1 as a string or message. Such bodies get further
            // into the parser than even noise would.
            for (char& byte : body) byte = static_cast<char>(random() % 4 ? random() % 32 : random());
            bad.send(command, body);
        }
        // These 40 bytes go out without a frame around them, so the cutting of frames is tested as
        // well as the parsing of bodies.
        std::string garbage(40, '\0');
        for (char& byte : garbage) byte = static_cast<char>(random());
        bad.sendRaw(garbage);
    }
    // This connection has been open during all the rounds, so it shows that broken neighbours did
    // it no harm.
    good.send(Common::KHeartbeatReport);
    EXPECT_TRUE(good.await(Common::KHeartbeatRsp));
}

// Fills every field with numbers that would break a careless handler.
void fillWildly(google::protobuf::Message& message, std::mt19937& random, int depth = 0) {
    using google::protobuf::FieldDescriptor;
    // The list is shared by all widths and is cut down by the casts below: INT64_MAX becomes -1 as
    // an int32, INT64_MIN becomes 0, and -1 becomes the largest uint64.
    const std::int64_t numbers[] = {0,    1,     -1,    2,     3,         5,         101,       102,      1013,
                                    2102, 10001, 10002, 41011, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN};
    const auto& reflection = *message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const FieldDescriptor& field = *message.GetDescriptor()->field(i);
        const std::int64_t number = numbers[random() % std::size(numbers)];
        // About one field in eight stays unset, so handlers also meet requests with gaps. Maps are
        // left out because they can't be filled like plain repeated fields.
        if (random() % 8 == 0 || field.is_map()) continue;
        const bool many = field.is_repeated();
        switch (field.cpp_type()) {
            case FieldDescriptor::CPPTYPE_MESSAGE:
                // A message type may contain itself, so the depth has to end somewhere: the root
                // is 0 and nothing is nested below depth 4. A repeated field gets a single
                // element.
                if (depth < 4)
                    fillWildly(
                        *(many ? reflection.AddMessage(&message, &field) : reflection.MutableMessage(&message, &field)),
                        random, depth + 1);
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                // The length is 0, 30 or 60. A run of 30 sevens is still all digits but far too
                // large for 64 bits, which tests code that reads numbers from text.
                if (!many) reflection.SetString(&message, &field, std::string(random() % 3 * 30, '7'));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                many ? reflection.AddInt64(&message, &field, number) : reflection.SetInt64(&message, &field, number);
                break;
            case FieldDescriptor::CPPTYPE_INT32:
                if (!many) reflection.SetInt32(&message, &field, static_cast<std::int32_t>(number));
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                if (!many) reflection.SetUInt64(&message, &field, static_cast<std::uint64_t>(number));
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                if (!many) reflection.SetEnumValue(&message, &field, static_cast<int>(number));
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                reflection.SetBool(&message, &field, number % 2 != 0);
                break;
            // Kinds of fields without a case above keep their default.
            default:
                break;
        }
    }
}

TEST(Server, SurvivesWildRequests) {
    TestServer server;
    RawClient client(server, "client");
    // Signing in first gives the calls a uid and a token, so that they aren't all turned away for
    // lack of them.
    client.signIn();
    const Rpcs rpcs = allRpcs();
    std::mt19937 random(11);
    for (const auto& [path, rpc] : rpcs.all()) {
        // The request's type is known only by its descriptor here. The factory owns the prototype,
        // while New() returns a message that the caller must delete, hence the unique_ptr.
        const auto* prototype = google::protobuf::MessageFactory::generated_factory()->GetPrototype(rpc.request);
        for (int round = 0; round < 40; ++round) {
            const std::unique_ptr<google::protobuf::Message> request(prototype->New());
            fillWildly(*request, random);
            Userinfo::GetUserGameDollReq anything;
            const grpc::Status status = client.callRaw(path, request->SerializeAsString(), anything);
            // What this reply can't hold is data lost; a call whose reply has no head refuses by its status.
            const bool answered =
                status.ok() || status.error_code() == grpc::DATA_LOSS || status.error_code() == grpc::INVALID_ARGUMENT;
            ASSERT_TRUE(answered) << path << " " << status.error_message() << "\n" << request->DebugString();
        }
    }
    // After the last wild request an ordinary one must still be served.
    EXPECT_GT(client.signIn().uid(), 0);
}

TEST(Server, FailsOnlyAsOrdered) {
    TestServer server;
    RawClient client(server, "client");
    client.signIn();
    client.connect();
    ASSERT_TRUE(client.await(Common::KHandshakeRsp));

    using How = Fault::How;
    // Each order is placed just before the call it is meant for. A failed sign-in also overwrites
    // the client's account with whatever came back.
    server->faults().order({.on = "SignIn", .how = How::code, .amount = CommonRsp::TimeOut});
    EXPECT_EQ(client.signIn().resp_head().code(), CommonRsp::TimeOut);
    server->faults().order({.on = "SignIn", .how = How::cut});
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::DATA_LOSS);
    server->faults().order({.on = "SignIn", .how = How::drop});
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::UNAVAILABLE);
    server->faults().order({.on = "SignIn", .how = How::never});
    // A call that is never answered lasts until its deadline, so the patience is cut from 30
    // seconds to one for this call and put back afterwards.
    const auto usual = std::exchange(client.patience, std::chrono::seconds(1));
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::DEADLINE_EXCEEDED);
    client.patience = usual;
    server->faults().order({.on = "SignIn", .how = How::late, .amount = 300});
    // The delay is measured on the world's own clock, and it is read before the call so that the
    // full 300 must lie in between.
    const std::int64_t asked = server->world().clock();
    // This sign-in succeeds and fills the account again, which the heartbeats below need for their
    // uid.
    EXPECT_GT(client.signIn().uid(), 0);
    EXPECT_GE(server->world().clock(), asked + 300);

    // A command on the socket is named in an order just as a call is. After \"never\" the wait is
    // short because silence is expected.
    server->faults().order({.on = "KHeartbeatReport", .how = How::never});
    client.send(Common::KHeartbeatReport);
    EXPECT_FALSE(client.receive(200));
    server->faults().order({.on = "KHeartbeatReport", .how = How::cut});
    client.send(Common::KHeartbeatReport);
    EXPECT_FALSE(client.receive());
}

TEST(Server, AnswersLateOnTheRightConnection) {
    TestServer server;
    RawClient mia(server, "mia"), noah(server, "noah");
    for (RawClient* client : {&mia, &noah}) client->signIn();
    // Two times, one for each client, so both handshakes are on their way at once and a mixed-up
    // answer would reach the wrong socket.
    server->faults().order({.on = "KHandshakeReq", .how = Fault::How::late, .amount = 200, .times = 2});
    for (RawClient* client : {&mia, &noah}) client->connect();
    // The clients are asked in the opposite order to their connecting. The heartbeat leaves while
    // the handshake is still held back, and its answer must come second: had it come first, the
    // first await would have dropped it and the second would find nothing.
    for (RawClient* client : {&noah, &mia}) {
        client->send(Common::KHeartbeatReport);
        EXPECT_TRUE(client->await(Common::KHandshakeRsp));
        EXPECT_TRUE(client->await(Common::KHeartbeatRsp)) << "asked before the handshake was through";
    }
}

TEST(Server, EndsAtOnceWhoeverIsConnected) {
    TestServer server;
    RawClient client(server, "client");
    client.signIn();
    client.connect();
    const Settings& settings = server->settings();
    std::vector<int> idle;
    // Ten silent connections on each of the four ports, forty in all, beside the client that has a
    // session.
    for (const int port :
         {settings.startGatewayPort, settings.tlsGatewayPort, settings.gameServerPort, settings.httpPort})
        for (int i = 0; i < 10; ++i) idle.push_back(connectTo(port));
    // Gives the server time to accept them, so that stop() meets connections that are really being
    // served.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    const auto begin = std::chrono::steady_clock::now();
    // The idle sockets are closed only after the measurement, so stop() can't count on its
    // visitors leaving first.
    server.stop();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
    for (const int connection : idle) close(connection);
}

// The connection stays open and belongs to the caller, who passes it to answerOn() or closes it.
int ask(int port, const std::string& request) {
    const int connection = connectTo(port);
    send(connection, request.data(), request.size(), MSG_NOSIGNAL);
    return connection;
}

// All that is said to somebody, up to the end of his connection.
std::string answerOn(int connection) {
    // Reading goes on until the server closes or an error comes, so this returns only if the
    // server ends the connection after its answer. The descriptor is closed here and must not be
    // used again.
    std::string answer;
    char buffer[4096];
    for (ssize_t size; (size = recv(connection, buffer, sizeof buffer, 0)) > 0;)
        answer.append(buffer, static_cast<size_t>(size));
    close(connection);
    return answer;
}

TEST(Server, GivesAFileToEverybodyAtOnce) {
    TestServer server;
    const int port = server->settings().httpPort;
    std::vector<int> silent, visitors;
    // Half of them say nothing and half stop in the middle of the request line. They stay open
    // while the visitors are served, so waiting for one of them must not hold up the others.
    for (int i = 0; i < 50; ++i) silent.push_back(ask(port, i % 2 ? "GET /sto" : ""));
    constexpr int Many = 300;
    // All 300 requests are out before the first answer is read.
    for (int i = 0; i < Many; ++i) visitors.push_back(ask(port, "GET /store?from=a HTTP/1.1\r\nHost: a\r\n\r\n"));
    for (const int visitor : visitors) ASSERT_TRUE(answerOn(visitor).starts_with("HTTP/1.1 200 OK\r\n"));
    for (const int connection : silent) close(connection);

    // Each of these needs an answer without the rest of the request: the POST announces two
    // billion bytes that never come, and the endless header has no end of line.
    const std::pair<std::string, const char*> others[] = {
        {"POST /store HTTP/1.1\r\nContent-Length: 2000000000\r\n\r\nand so on", "405"},
        {"GET /../server.sqlite HTTP/1.1\r\n\r\n", "404"},
        {"GET /Config HTTP/1.1\r\n\r\n", "404"},
        {"GET / HTTP/1.1\r\nEndless: " + std::string(10000, 'x'), "400"},
        {"what?\r\n\r\n", "400"},
    };
    // \"HTTP/1.1 \" has nine characters, so the three from index 9 are the status.
    for (const auto& [request, status] : others)
        EXPECT_EQ(answerOn(ask(port, request)).substr(9, 3), status) << request.substr(0, 40);
}

TEST(Server, TakesNoCallThatIsLongerThanAnyOfTheGame) {
    TestServer server;
    RawClient client(server, "client");
    Sso::SignInResponse reply;
    // The body is refused for its 100,000 bytes, before it matters that they are no valid request.
    // The same client must be able to sign in afterwards.
    EXPECT_EQ(client.callRaw("/sso.SsoService/SignIn", std::string(100'000, 'x'), reply).error_code(),
              grpc::RESOURCE_EXHAUSTED);
    EXPECT_GT(client.signIn().uid(), 0);
}

TEST(Server, NamesTheFileThatIsBroken) {
    const TempFolder folder("broken-server");
    // A file that doesn't exist reads as empty.
    const auto contents = [&](const char* name) {
        std::ifstream file(folder.path / name);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    certificateIn(folder.path);
    const std::string key = contents("key.pem");
    const TempFolder elsewhere("another-server");
    // Half a key, a whole key that belongs to another certificate, an empty certificate, and a
    // database that is none. The second case is well formed by itself, so it fails only if key and
    // certificate are compared.
    const std::pair<const char*, std::string> cases[] = {{"key.pem", key.substr(0, key.size() / 2)},
                                                         {"key.pem", certificateIn(elsewhere.path).key},
                                                         {"certificate.pem", ""},
                                                         {"server.sqlite", std::string(5000, 'x')}};
    for (const auto& [name, broken] : cases) {
        const std::string before = contents(name);
        // The stream is a temporary, so the file is written and closed before the server reads it.
        std::ofstream(folder.path / name) << broken;
        try {
            LocalServer({.data = folder.path, .host = BUNDLES "/host", .settings = {}});
            ADD_FAILURE() << "it runs with a broken " << name;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(folder.path / name), std::string::npos) << error.what();
        }
        // The former contents return after each case, so that the next error can't come from the
        // file before.
        std::ofstream(folder.path / name) << before;
    }
}

TEST(Server, SaysWhatToDoWithAnOlderDatabase) {
    const TempFolder folder("older-server");
    const std::string file = folder.path / "server.sqlite";
    // An items table in a layout that the server no longer takes. The Database is a temporary and
    // is closed again before the server opens the same file.
    Database(file).run("CREATE TABLE items (uid INTEGER, item INTEGER, count INTEGER)");
    try {
        LocalServer({.data = folder.path, .host = BUNDLES "/host", .settings = {}});
        ADD_FAILURE() << "nothing could be lent";
    } catch (const std::exception& error) {
        // The text must name the file as well as the way out, since it is all that somebody sees
        // when the start fails.
        const std::string said = error.what();
        EXPECT_TRUE(said.find(file) != said.npos && said.find("a new one is made") != said.npos) << said;
    }
}

TEST(Server, IsAloneOnItsPorts) {
    TestServer first;
    const TempFolder folder("second-server");
    // The pointer to member picks one port to share with the first server while the others keep
    // their defaults, so each of the four is tried by itself.
    const auto startOn = [&](int Settings::*port) {
        Settings settings;
        settings.*port = first->settings().*port;
        LocalServer({.data = folder.path, .host = BUNDLES "/host", .settings = settings});
    };
    for (const auto port :
         {&Settings::startGatewayPort, &Settings::tlsGatewayPort, &Settings::gameServerPort, &Settings::httpPort})
        EXPECT_THROW(startOn(port), std::runtime_error);
    // The failed starts must not have disturbed the server that holds the ports.
    EXPECT_GT(RawClient(first, "client").signIn().uid(), 0);
}

}  // namespace
}  // namespace localserver
