/*
 * Runs the real start-up steps against a local server, then breaks the connection and waits for it
 * to return. The steps go in stages, each waiting for the one before it, and they fill the shared
 * state of GrpcClient, UserPart and TimerPart that the checks read. Log lines are collected from
 * the beginning, so that the end can show that no call went out too early and no token was written
 * down.
 */
#include <gtest/gtest.h>

#include "account/account_steps.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/part_mgr.h"
#include "core/resources/app_const.h"
#include "core/startup/app_link.h"
#include "core/startup/core_steps.h"
#include "core/startup/startup_steps.h"
#include "engine/host/device.h"
#include "net/net_steps.h"
#include "net/rpc/grpc_client.h"
#include "net/socket/network_manager.h"
#include "tests/support/client.h"
#include "tests/support/frames.h"
#include "tests/support/local_server.h"
#include "tests/support/log_lines.h"

namespace {

using HotFixProject::Manager::NetworkManager;

struct Events : IPartListener {
    std::vector<PartEvent> heard;
    Events() {
        // Subscribes as soon as it is built, so it must be created after sign-in to hear only the
        // disconnection that the test causes.
        PartMgr::AddListener(*this, PartEvent::NET_DISCONNECT);
        PartMgr::AddListener(*this, PartEvent::NET_RECONNECT);
    }
    void OnPartEvent(PartEvent e, const engine::Data&) override { heard.push_back(e); }
};

/// The start-up steps of the network and the account as the game runs them.
TEST(Online, SignsInAndStaysThere) {
    const LogLines log;
    const Client client;
    const TempFolder folder("online-client");
    engine::Device::setUp("", folder.path, folder.path);
    AppConst::InitPath();
    TestServer server;
    Settings::current() = server->settings();
    Settings::current().startGateway = "127.0.0.1";
    // The steps are kept in a singleton, so those of an earlier test in the same process have to
    // go before the three groups are registered.
    StartupSteps::instance().clear();
    fillCoreSteps();
    registerNetSteps();
    registerAccountSteps();
    bool loading = false;
    AppLink::instance().loading = [&](bool open) { loading = open; };
    AppLink::instance().isInit = true;

    GrpcClient::Init();
    // Copied now, because the steps below change the channel's target and the two are compared
    // afterwards.
    const std::string plain = GrpcClient::grpcChannel.target;
    // Steps in the same braces are started together and may overlap, as SignIn and
    // InitRenamerCount do. The next group starts only when all of them have called back.
    const std::vector<const char*> stages[] = {
        {"GetConfig"}, {"MgrInit"}, {"SignIn", "InitRenamerCount"}, {"UpdateServiceTime"}, {"checkPay"}};
    for (const auto& steps : stages) {
        std::size_t done = 0;
        // The callback counts a step whatever result it reports, so done means finished and not
        // successful; the checks after the loop look at the outcome.
        for (const char* step : steps) StartupSteps::instance().run(step, [&](bool) { ++done; });
        ASSERT_TRUE(stepUntil([&] { return done == steps.size(); })) << steps.front();
    }
    EXPECT_TRUE(std::ranges::none_of(log.lines(), [](const auto& line) {
        return line.text.find("not signed in") != std::string::npos;
    })) << "a call went out before its user was known";
    EXPECT_NE(GrpcClient::grpcChannel.target, plain) << "everything else goes through TLS";
    EXPECT_GT(UserPart::Uid, 0);
    // As Unix time this lies in September 2020, so a clock that never took over the server's time
    // and still stands near zero fails.
    EXPECT_GT(TimerPart::SERVICE_TIME_SECOND(), 1'600'000'000);

    const auto tiers = DataManager::GetConfigs<Config::data_02_Segment>();
    ASSERT_GT(tiers.size(), 2u);
    // The lower bound belongs to the tier: exactly its Exp gives that tier, and one point less
    // gives the one before.
    UserPart::EXP(tiers[2]->Exp);
    EXPECT_EQ(UserPart::Level(), tiers[2]->ID);
    UserPart::EXP(tiers[2]->Exp - 1);
    EXPECT_EQ(UserPart::Level(), tiers[1]->ID);

    // A lost connection comes back with fresh tokens.
    const Events events;
    // A copy, since reconnecting replaces the token and both the old and the new one are searched
    // for in the log.
    const std::string before = UserPart::access_token;
    NetworkManager::Close();
    // In the pace of the server's own clock: too fast, and the session tries again before it has been answered.
    ASSERT_TRUE(stepUntil([&] { return events.heard.size() == 2 && !loading; }, 0.001f));
    EXPECT_EQ(events.heard, (std::vector{PartEvent::NET_DISCONNECT, PartEvent::NET_RECONNECT}));

    // An empty string is found in every text, so without this check an empty token would make each
    // log line look like a leak.
    ASSERT_FALSE(before.empty());
    for (const auto& line : log.lines())
        for (const std::string& secret : {before, UserPart::access_token, UserPart::tcp_token.token()})
            EXPECT_EQ(line.text.find(secret), std::string::npos) << line.text;
    NetworkManager::OnDestroy();
}

}  // namespace
