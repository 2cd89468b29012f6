/*
 * Drives the client's network code end to end against a local TestServer: configuration, guest
 * sign-in and server time by gRPC, then the socket session. The fixture hooks its own sign-in into
 * SessionLink and listens for the reconnect event. Requests answer through callbacks, so a test
 * starts one and then waits for a flag with Client::until.
 */
#include <gtest/gtest.h>

#include <optional>

#include "core/hub/part_mgr.h"
#include "core/startup/app_link.h"
#include "net/clients/config_manager.h"
#include "net/clients/game_season.h"
#include "net/clients/sso.h"
#include "net/endpoint.h"
#include "net/socket/network_manager.h"
#include "net/socket/session_link.h"
#include "protocol/match/game_match_common.pb.h"
#include "tests/support/client.h"
#include "tests/support/local_server.h"

namespace {

using HotFixProject::Manager::NetworkManager;
using nyFramework::ny_update;

/// The way into the game as far as the network knows it, against the server that stands in for the real ones.
struct LocalServerTest : testing::Test, IPartListener {
    LocalServerTest() {
        SessionLink::instance().SignIn = [this](const auto& finish) { signIn(finish); };
        AppLink::instance().isInit = true;
        PartMgr::AddListener(*this, PartEvent::NET_RECONNECT);
    }
    ~LocalServerTest() override {
        // The destructor's body runs before the members go, so the network ends while the server
        // and the client still exist. Resetting the instances then drops the hook that captured
        // this fixture.
        NetworkManager::OnDestroy();
        AppLink::instance() = {};
        SessionLink::instance() = {};
    }
    void OnPartEvent(PartEvent, const engine::Data&) override { back = true; }

    static void signIn(const std::function<void(bool)>& finish) {
        Sso::SignInRequest request;
        request.set_login_method(Sso::LmtGuest);
        request.mutable_terminal_info()->set_did("device");
        GClientSso::SignIn(request, [finish](const std::shared_ptr<Sso::SignInResponse>& reply) {
            if (reply) {
                // Everything is stored before finish runs, so whoever waits for it can use the new
                // tokens at once. Without a reply the old values stay as they are.
                SessionLink::instance().user = {reply->uid(), reply->tcp_token().token(),
                                                reply->access_token().token()};
                GrpcClient::head_uid = reply->uid();
                GrpcClient::head_token = reply->access_token().token();
            }
            finish(reply != nullptr);
        });
    }

    /// A match asked for and cancelled at once: answered only to players in a session.
    static bool plays() {
        bool answered = false;
        NetworkManager::SendMessage<GameMatchCommon::GameUnmatchRsp>(
            Common::KRoomUnmatchReq, std::make_shared<GameMatchCommon::GameUnMatchReq>(), [&](const auto& reply) {
                // Being refused for not being in a room is the success here, since it proves that
                // the request and its reply both crossed the session. A null reply or another code
                // leaves the flag false.
                answered = reply && reply->rsp_head().code() == CommonRsp::CommonErrorNotInRoom;
            });
        return Client::until([&] { return answered; });
    }

    const Client client;
    TestServer server;
    bool back = false;
};

TEST_F(LocalServerTest, LetsTheClientInAndBackIn) {
    askServer(server->settings().startGatewayPort);
    bool configured = false, signed_in = false, told = false;
    Endpoint::GetConfig([&](bool) { configured = true; });
    ASSERT_TRUE(Client::until([&] { return configured; }));
    // The configuration is asked for on the start gateway's port; once it has come, the client
    // must point at the TLS gateway, which the calls below use.
    EXPECT_EQ(GrpcClient::Port, server->settings().tlsGatewayPort);

    signIn([&](bool success) { signed_in = success; });
    ASSERT_TRUE(Client::until([&] { return signed_in; }));
    GClientGameSeason::GetSeverTime({}, [&](const auto& reply) { told = reply && reply->timestamp() > 0; });
    ASSERT_TRUE(Client::until([&] { return told; }));
    NetworkManager::Init();
    ASSERT_TRUE(plays());

    server.restart();
    // Ten rounds of three seconds give up to 30 seconds of game time, room for the silence to be
    // noticed and for a retry.
    for (int tick = 0; tick < 10 && !back; ++tick) {
        ny_update::Step(3);
        Client::until([&] { return back; }, 1000);
    }
    ASSERT_TRUE(back);
    EXPECT_TRUE(plays());
}

TEST_F(LocalServerTest, IsAskedAgainAtOnceWhenItIsBack) {
    askServer(server->settings().startGatewayPort);
    GrpcClient::openChannel("127.0.0.1:" + std::to_string(server->settings().tlsGatewayPort), true);
    const auto answers = [] {
        // The optional tells "no answer yet" from "answered with a failure". Both end up as false
        // for the caller.
        std::optional<bool> success;
        signIn([&](bool answered) { success = answered; });
        return Client::until([&] { return success.has_value(); }) && *success;
    };
    ASSERT_TRUE(answers());
    server.stop();
    // A gRPC channel waits longer after every failed connect. Three failures build up such a wait,
    // which must not hold back the call after the restart.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(answers());
    server.start();
    EXPECT_TRUE(answers());
}

}  // namespace
