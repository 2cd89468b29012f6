#include <gtest/gtest.h>

#include <random>

#include "protocol/socket/handshake.pb.h"
#include "tests/localserver/raw_client.h"

namespace localserver {
namespace {

TEST(Server, KeepsAnAccountForEachDevice) {
    TestServer server;
    RawClient mia(server, "mia"), noah(server, "noah");
    const int64_t first = mia.signIn().uid();
    EXPECT_GT(first, 0);
    EXPECT_EQ(mia.signIn().user_info().basic_info().uid(), first);
    EXPECT_NE(noah.signIn().uid(), first);

    server.restart();
    mia.connect();  // with the token from before
    EXPECT_TRUE(mia.await(Common::KHandshakeRsp));
    mia.send(Common::KHeartbeatReport);
    EXPECT_TRUE(mia.await(Common::KHeartbeatRsp));
    EXPECT_EQ(RawClient(server, "mia").signIn().uid(), first);
}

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

TEST(Server, SurvivesWhatIsNoFrame) {
    TestServer server;
    RawClient good(server, "good");
    good.signIn();
    good.connect();
    ASSERT_TRUE(good.await(Common::KHandshakeRsp));

    std::mt19937 random(7);
    for (int round = 0; round < 200; ++round) {
        RawClient bad(server, "bad");
        bad.signIn();
        bad.connect();
        std::string bytes = Frame{.command = Common::KRoomSrvReq,
                                  .uid = static_cast<uint64_t>(bad.uid()),
                                  .body = std::string(random() % 40, '\x0a')}
                                .bytes();
        for (size_t i = 0; i < 3; ++i) bytes[random() % bytes.size()] = static_cast<char>(random());
        bad.sendRaw(bytes);
    }
    good.send(Common::KHeartbeatReport);
    EXPECT_TRUE(good.await(Common::KHeartbeatRsp));
}

TEST(Server, FailsOnlyAsOrdered) {
    TestServer server;
    RawClient client(server, "client");
    client.signIn();
    client.connect();
    ASSERT_TRUE(client.await(Common::KHandshakeRsp));

    using How = Fault::How;
    server->faults().order({.on = "SignIn", .how = How::code, .amount = CommonRsp::TimeOut});
    EXPECT_EQ(client.signIn().resp_head().code(), CommonRsp::TimeOut);
    server->faults().order({.on = "SignIn", .how = How::cut});
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::DATA_LOSS);
    server->faults().order({.on = "SignIn", .how = How::drop});
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::UNAVAILABLE);
    server->faults().order({.on = "SignIn", .how = How::never});
    client.signIn();
    EXPECT_EQ(client.last_status.error_code(), grpc::DEADLINE_EXCEEDED);
    server->faults().order({.on = "SignIn", .how = How::late, .amount = 300});
    const int64_t asked = server->world().clock();
    EXPECT_GT(client.signIn().uid(), 0);
    EXPECT_GE(server->world().clock(), asked + 300);

    server->faults().order({.on = "KHeartbeatReport", .how = How::never});
    client.send(Common::KHeartbeatReport);
    EXPECT_FALSE(client.receive(200));
    server->faults().order({.on = "KHeartbeatReport", .how = How::cut});
    client.send(Common::KHeartbeatReport);
    EXPECT_FALSE(client.receive());
}

}  // namespace
}  // namespace localserver
