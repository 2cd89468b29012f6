#pragma once

#include "account/login_part.h"
#include "app/game.h"
#include "core/content/text_manage.h"
#include "core/resources/scene_mgr.h"
#include "core/startup/app_link.h"
#include "core/startup/startup_steps.h"
#include "match/guide/guide_part.h"
#include "match/search/match_part.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/client.h"
#include "tests/support/content_fixture.h"
#include "tests/support/told_server.h"

/// A client before its start-up: no step is filled in, no scene is there, and the server knows nothing.
class StartupTest : public ContentTest {
  protected:
    StartupTest() {
        forget();
        GrpcClientThread::rest = 1;
        askServer(server.port());
    }
    ~StartupTest() override { forget(); }

    /// Scenes that were asked for, whether they exist or not.
    std::vector<std::string> scenes() const {
        const std::string begin = "========= LoadScene：";
        std::vector<std::string> names;
        for (const auto& line : log.lines())
            if (line.text.starts_with(begin)) names.push_back(line.text.substr(begin.size()));
        return names;
    }
    long finished() const { return log.count("======= 初始化完成 ======== "); }

    ToldServer server;

  private:
    static void forget() {
        StartupSteps::instance() = {};
        AppLink::instance() = {};
        MatchPart::ins().roomSes = nullptr;
        GuidePart::game_init = false;
        LoginPart::ins().loggedOut = false;
        TextManaage::CurLan = -1;
    }
};
