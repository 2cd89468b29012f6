/*
 * Checks what stands between the start of the client and a signed-in player: the comparison of
 * versions, the restart for new resources, the choice of a gateway, the way to the store, the
 * progress bar and the sign-in buttons. The tests lay down what the server or the file host will
 * answer, call the client and step frames until the effect can be seen. Questions are counted over
 * a whole test, so cases in a loop compare with a count taken before.
 */
#include <nlohmann/json.hpp>

#include "app/game_version.h"
#include "app/scene_login.h"
#include "core/content/text_manage.h"
#include "core/hub/native_bridge.h"
#include "core/resources/build_info.h"
#include "core/settings/settings.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/host/host_bridge.h"
#include "net/socket/network_manager.h"
#include "protocol/account/sso.pb.h"
#include "protocol/common/config_manager.pb.h"
#include "tests/app/startup_fixture.h"
#include "tests/support/file_host.h"

namespace {

using HotFixProject::Game;
using HotFixProject::GameVersion;

class StartupGate : public StartupTest {
  protected:
    void require(const std::string& configJson, int code = 0) {
        ConfigManager::GetConfigResponse reply;
        reply.mutable_resp_head()->set_code(code);
        reply.set_config_json(configJson);
        server.put("GetConfig", reply);
    }
    static engine::Node& login(const std::string& path) {
        return engine::World::instance().findByName("Canvas")->at(path);
    }
};

TEST_F(StartupGate, LetsOnlyNewEnoughBuildsThrough) {
    enum Result { no, yes, again };
    // The build passes at 202206161821 and fails one above, as text or as number.
    // 18446744073709551615 is the largest unsigned 64-bit number and still compares; one more does
    // not fit and counts as no version.
    const std::tuple<std::string, int, Result> cases[] = {
        {R"({"version": "202206161821"})", 0, yes},
        {R"({"version": 202206161821})", 0, yes},
        {R"({"version": "202206161822"})", 0, no},
        {R"({"version": 202206161822})", 0, no},
        {R"({"version": "0"})", 0, yes},
        {R"({"version": "202206161821"})", 1, again},
        {R"({"version": "18446744073709551615"})", 0, no},
        // Nothing to compare with.
        {R"({"version": "18446744073709551616"})", 0, again},
        {R"({"version": -1})", 0, again},
        {R"({"version": "soon"})", 0, again},
        {R"({"version": null})", 0, again},
        {R"({})", 0, again},
        {R"([])", 0, again},
        {"<html>", 0, again},
        {"", 0, again},
    };
    for (const auto& [config, code, expected] : cases) {
        SCOPED_TRACE(config);
        require(config, code);
        std::vector<bool> results;
        const long before = server.asked("GetConfig");
        GameVersion::CheckUpdate([&](bool good) { results.push_back(good); });
        if (expected == again) {
            // A second question proves the repetition, while the callback has still not been
            // called.
            ASSERT_TRUE(stepUntil([&] { return server.asked("GetConfig") >= before + 2; }));
            EXPECT_TRUE(results.empty());
            // Ends the repetition with a version that passes, so that none runs on into the next
            // case. The result is then true, as for yes.
            require(R"({"version": 1})");
        }
        ASSERT_TRUE(stepUntil([&] { return !results.empty(); }));
        EXPECT_EQ(results, std::vector{expected != no});
        EXPECT_EQ(GameVersion::_status, expected == no ? "hard_update fail" : "hot_update true");
    }
}

TEST_F(StartupGate, NewResourcesStartTheClientAnew) {
    const std::vector<float> failed, ended{1};
    std::vector<bool> results;
    require(R"({"version": 1})");
    GameVersion::CheckUpdate([&](bool good) { results.push_back(good); });
    ASSERT_TRUE(stepUntil([&] { return !results.empty(); }));
    // The list tells how the update went. An empty one is a failure, and the callback once given
    // to CheckUpdate() is called again, with false.
    GameVersion::updated(&failed);
    EXPECT_EQ(results, (std::vector{true, false}));

    int entrances = 0;
    engine::World::instance().addScene("Entrance", [&](engine::Node&) { ++entrances; });
    GameVersion::updated(&ended);
    // The restart comes about a second later: nothing after 0.9 s, the scene after 1.1.
    // World::step(0) opens what was asked for without letting time pass.
    nyFramework::ny_update::Step(.9f);
    engine::World::instance().step(0);
    EXPECT_EQ(entrances, 0);
    nyFramework::ny_update::Step(.2f);
    engine::World::instance().step(0);
    EXPECT_EQ(entrances, 1);
}

/// Builds that a store still reviews talk to the test servers.
TEST_F(StartupGate, TheFileHostNamesTheBuildUnderReview) {
    useRealBundles();
    FileHost files;
    Settings settings;
    settings.startGateway = "127.0.0.1";
    settings.testGateway = "127.0.0.2";
    settings.httpPort = std::stoi(files.address().substr(files.address().rfind(':') + 1));
    settings.storePage = "http://127.0.0.1/store";
    Settings::current() = settings;
    // Refuses this build, so that no start below goes on to the sign-in.
    require(R"({"version": "202206161822"})");

    // What the host has at first, and what it has from the second question on.
    const std::string own = std::to_string(AConst::pVersion);
    // The text must be exactly the version to lead to the test gateway: a line break after it is
    // enough to miss. An empty answer is asked for again, so there the second text decides.
    const std::tuple<std::optional<std::string>, std::string, std::string> cases[] = {
        {own, own, settings.testGateway},           {"", own, settings.testGateway},
        {own + "\n", own, settings.startGateway},   {"1", own, settings.startGateway},
        {std::nullopt, own, settings.startGateway},
    };
    for (const auto& [first, then, gateway] : cases) {
        SCOPED_TRACE(first.value_or("nothing"));
        if (first) files.put("/Hot/version.txt", *first);
        // An empty address is the sign that nothing has been chosen yet, so that of the former
        // case must go.
        GrpcClient::def_IP.clear();
        const int before = files.asked("/Hot/version.txt");
        Game::GameStart();
        ASSERT_TRUE(stepUntil([&] { return files.asked("/Hot/version.txt") > before; }));
        if (first) files.put("/Hot/version.txt", first->empty() ? then : *first);
        ASSERT_TRUE(stepUntil([&] { return !GrpcClient::def_IP.empty(); }));
        EXPECT_EQ(GrpcClient::def_IP, gateway);
        settle();
    }
}

TEST_F(StartupGate, AnOldBuildIsSentToTheStore) {
    useRealBundles();
    Settings::current().storePage = "http://127.0.0.1/store";
    Settings::current().startGateway = "127.0.0.1";
    Settings::current().httpPort = 1;  // no review version
    StartupSteps::instance().fill("PartInit", [] { FAIL() << "no step may run"; });
    require(R"({"version": "202206161822"})");
    Game::GameStart();
    ASSERT_TRUE(stepUntil([&] { return log.has(engine::LogLevel::Error, "更新失败"); }));
    EXPECT_TRUE(login("PopUpPanel").active());
    EXPECT_FALSE(login("login/btn_guest").active());
    const auto says = [](const char* label, const char* text) {
        return stepUntil([=] { return login(label).need<engine::Text>().text() == text; });
    };
    EXPECT_TRUE(says("PopUpPanel/btn_cancel/Text_1007", "Later"));
    login("PopUpPanel/btn_yes").need<engine::Button>().clicked.raise();
    // The silent host keeps what it is sent, so the link can be read back here. The cast throws if
    // another host is in place.
    const auto& host = dynamic_cast<engine::SilentHost&>(engine::HostBridge::instance());
    ASSERT_FALSE(host.sent.empty());
    EXPECT_EQ(host.sent.back().key, "openurl");
    EXPECT_EQ(host.sent.back().method, Settings::current().storePage);
    login("PopUpPanel/btn_cancel").need<engine::Button>().clicked.raise();
    EXPECT_FALSE(login("PopUpPanel").active());
}

TEST_F(StartupGate, TheBarGlidesAheadOfTheReports) {
    useRealBundles();
    bool open = false;
    HotFixProject::Manager::SceneMgr::LoadScene("scene_login", [&](bool) { open = true; });
    ASSERT_TRUE(stepUntil([&] { return open; }));
    scene_login::init();
    EXPECT_FALSE(login("login/loading").active());
    const auto shown = [&] {
        EXPECT_TRUE(login("login/loading").active());
        return std::string(login("login/loading/tx_process").need<engine::Text>().text());
    };
    // The first number is what is done, the second how far the bar may run ahead. It moves by a
    // full bar per second: 0.25 s brings 25%, the next 0.25 s leads on to 50%, and a whole second
    // more stops at 75%.
    scene_login::setProcess(0, .5f);
    nyFramework::ny_update::Step(.25f);
    EXPECT_EQ(shown(), "25%");
    scene_login::setProcess(.25f, .75f);
    nyFramework::ny_update::Step(.25f);
    EXPECT_EQ(shown(), "50%") << "on from where it stood";
    nyFramework::ny_update::Step(1);
    EXPECT_EQ(shown(), "75%");
    // A report of 1 shows at once, without a frame, and the bar ends at 100% although 1.5 is
    // allowed.
    scene_login::setProcess(1, 1.5f);
    EXPECT_EQ(shown(), "100%");
    EXPECT_EQ(login("login/loading/img_process").need<engine::Image>().fillAmount(), 1);

    scene_login::setProcess(.5f, .6f);
    // The scene with the bar is replaced, but a frame and a report still come; neither may rely on
    // the lost nodes.
    engine::World::instance().addScene("other", [](engine::Node&) {});
    engine::World::instance().openScene("other");
    nyFramework::ny_update::Step(.25f);
    scene_login::setProcess(1, 1);
}

TEST_F(StartupGate, TheLoginScreenMayLetThePlayerSignInHimself) {
    useRealBundles();
    bool open = false;
    HotFixProject::Manager::SceneMgr::LoadScene("scene_login", [&](bool) { open = true; });
    ASSERT_TRUE(stepUntil([&] { return open; }));
    scene_login::init();
    // The two numbers are the part that is here and the whole, in KB: 512 / 2048 = 25%.
    const std::vector<float> half{512, 2048};
    GameVersion::updated(&half);
    EXPECT_EQ(login("login/loading/tx_loading").need<engine::Text>().text(), "Update... (512.0/2048.0) KB");
    EXPECT_EQ(login("login/loading/tx_process").need<engine::Text>().text(), "25%");

    // The two buttons must appear and vanish together, so one answer stands for both.
    const auto buttons = [&] {
        EXPECT_EQ(login("login/btn_guest").active(), login("login/btn_facebook").active());
        return login("login/btn_guest").active();
    };
    EXPECT_FALSE(buttons());
    scene_login::onLoadFinish();
    EXPECT_TRUE(buttons());
    EXPECT_FALSE(login("login/loading").active());

    const auto click = [&](const char* button) {
        nyFramework::ny_update::Step(1);
        login(button).need<engine::Button>().clicked.raise();
    };
    click("login/btn_facebook");
    EXPECT_TRUE(buttons()) << "no such account is at hand";
    click("login/btn_guest");
    EXPECT_FALSE(buttons());
    // No SignIn answer is laid down yet, so the attempt comes to nothing and the buttons return.
    ASSERT_TRUE(stepUntil(buttons)) << "without an answer he may try again";
    Sso::SignInResponse reply;
    reply.set_uid(7);
    reply.mutable_access_token();
    reply.mutable_user_info();
    server.put("SignIn", reply);
    click("login/btn_guest");
    EXPECT_TRUE(stepUntil([&] { return server.asked("GetUserRoomInfo") > 0; }));
    EXPECT_FALSE(buttons());
    // The fixture does not end the network, so the test does it.
    HotFixProject::Manager::NetworkManager::OnDestroy();
}

}  // namespace
