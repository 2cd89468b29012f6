/*
 * Signs a player in to a local server by running the game's own startup steps. The settings are
 * pointed at the server first, then steps, parts and panels are registered, and only then are the
 * four steps run, each to its end before the next. Settings and the list of steps are shared
 * between tests, so the constructor sets them anew.
 */
#pragma once

#include "account/account_steps.h"
#include "account/user_part.h"
#include "core/settings/settings.h"
#include "core/startup/core_steps.h"
#include "core/startup/startup_steps.h"
#include "economy/panels.h"
#include "economy/steps.h"
#include "localserver/players/accounts.h"
#include "net/net_steps.h"
#include "net/rpc/grpc_client.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/local_server.h"
#include "tests/support/panel_fixture.h"
#include "ui/panels/panels.h"

/// A player who has just come to the lobby of a local server, with the game's own panels and tables.
class SignedInPlayer : public PanelTest {
  protected:
    SignedInPlayer() {
        Settings::current() = server->settings();
        Settings::current().startGateway = "127.0.0.1";
        StartupSteps::instance().clear();
        fillCoreSteps();
        registerNetSteps();
        registerAccountSteps();
        registerEconomySteps();
        registerUiParts();
        registerUiPanels();
        registerEconomyPanels();
        GrpcClientThread::rest = 1;
        GrpcClient::Init();
        for (const char* step : {"GetConfig", "MgrInit", "SignIn", "UpdateServiceTime"}) run(step);
    }

    static void run(const char* step) {
        bool done = false;
        // The step's own result is ignored; reporting back at all counts as done.
        StartupSteps::instance().run(step, [&](bool) { done = true; });
        ASSERT_TRUE(stepUntil([&] { return done; })) << step;
    }
    /// The server gives him something behind his back.
    void own(int item, int count = 1) {
        // The world is shared with the server, so it is changed under its mutex.
        const std::lock_guard lock(server->world().mutex);
        localserver::giveItems(server->world(), UserPart::Uid, item, count);
    }

    TestServer server;
};
