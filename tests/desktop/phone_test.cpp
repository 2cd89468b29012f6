/*
 * Plays the game against a local server with DesktopPhone in the place of a telephone: its shop,
 * films, login, permissions and invitation links. Requests go out through the game's own SDK
 * classes; the phone answers with a sheet or a film among the surviving nodes, which the tests
 * find by name and press by label. Answers arrive while frames are stepped, hence the many calls
 * of stepUntil. Faults ordered from the server, and stopping it, show that no purchase or reward
 * is lost or paid twice.
 */
#include "desktop/desktop_phone.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "account/login_part.h"
#include "account/social_login.h"
#include "account/user_part.h"
#include "core/hub/application_manager.h"
#include "core/hub/input_manage.h"
#include "core/hub/native_bridge.h"
#include "core/settings/settings.h"
#include "economy/sdk/coffer.h"
#include "economy/sdk/invitation_link.h"
#include "economy/sdk/pm_mgr.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/client.h"
#include "tests/support/content_fixture.h"
#include "tests/support/local_server.h"

namespace {

using localserver::Fault;
using nyFramework::nyNative;

/// A player who is signed in, on a phone that lies on the desk.
class DeskPhone : public ContentTest {
  protected:
    DeskPhone() {
        useRealBundles();
        Manager::ResourceManager::InitABManifestData();
        GrpcClientThread::rest = 1;
        // The client takes its settings from the running server, so this has to come before
        // askServer and the sign-in.
        Settings::current() = server->settings();
        engine::HostBridge::setInstance(std::make_unique<DesktopPhone>("ABC"));
        ApplicationManager::PauseEvent = [this](bool paused) { pauses += paused ? "away " : "back "; };
        askServer(server->settings().startGatewayPort);
        refresh();
    }
    ~DeskPhone() override {
        // The handler holds `this`, so it must go before the fixture does.
        ApplicationManager::PauseEvent = {};
        engine::HostBridge::setInstance(nullptr);
        Settings::current() = {};
    }

    // Signs in again to fetch the balance that the server has booked.
    void refresh() {
        bool answered = false;
        LoginPart::ins().SignIn([&](bool) { answered = true; });
        ASSERT_TRUE(stepUntil([&] { return answered; }));
    }

    /// The part of the phone that lies over the game, or none.
    static engine::Node* shown(const char* name) { return engine::World::instance().survivors().find(name); }
    static engine::Button* button(const std::string& label) {
        const engine::Node* sheet = shown("PhoneSheet");
        if (!sheet) return nullptr;
        // The button is the parent of the text that labels it.
        for (const engine::Text* text : sheet->collect<engine::Text>())
            if (text->text() == label) return text->node().parent()->get<engine::Button>();
        return nullptr;
    }
    /// As soon as there is such a button.
    static void press(const std::string& label) {
        ASSERT_TRUE(stepUntil([&] { return button(label); })) << label;
        button(label)->clicked.raise();
    }
    static bool filmIsOver() {
        const engine::Node* film = shown("PhoneFilm");
        return film && film->at("clock/seconds").need<engine::Text>().text() == "0";
    }
    static bool isGone() {
        return stepUntil([] { return !shown("PhoneSheet") && !shown("PhoneFilm"); });
    }

    TestServer server;
    std::string pauses;
};

TEST_F(DeskPhone, SellsWhatTheServerSells) {
    SDK::Coffer::Init();
    // The line breaks, and the server has much to do.
    for (const char* rpc : {"GetPayAuth", "ListGoods"}) server->faults().order({.on = rpc, .how = Fault::How::drop});
    // ListGoods now fails twice in a row, first by the lost line and then by the limit; the single
    // InitCoffer call has to repeat itself until goods arrive.
    server->faults().order({.on = "ListGoods", .how = Fault::How::code, .amount = CommonRsp::CommonErrorRateLimit});
    SDK::Coffer::InitCoffer();
    ASSERT_TRUE(stepUntil([] { return !SDK::Coffer::goodsList.empty(); }));
    const SDK::Goods handful = SDK::Coffer::goodsList.front();
    EXPECT_EQ(handful.gPrice + " " + handful.ticket, "$0.99 60");
    const int before = UserPart::Diamond();

    SDK::Coffer::Buy(handful);
    press("Cancel");
    EXPECT_TRUE(isGone());
    refresh();
    EXPECT_EQ(UserPart::Diamond(), before);
    stepFrame(.1f);
    EXPECT_EQ(pauses, "away back ");

    // The order arrives but its answer is lost; then nobody is there at all.
    server->faults().order({.on = "Order", .how = Fault::How::cut});
    // One purchase, three tries: the first loses its answer, the second finds no server, the third
    // succeeds. The balance rises by 60 once, so the repeated order must be known as the same one.
    SDK::Coffer::Buy(handful);
    press("Buy");
    server.stop();
    press("Try again");
    ASSERT_TRUE(stepUntil([] { return button("Try again"); }));
    server.start();
    press("Try again");
    EXPECT_TRUE(isGone());
    refresh();
    EXPECT_EQ(UserPart::Diamond(), before + 60);
}

TEST_F(DeskPhone, PaysForFilmsThatWereWatched) {
    std::string notices;
    nyNative::AddListener(
        "applovin", [&](const nlohmann::json& message) { notices += message.at("method").get<std::string>() + " "; });
    // Searches everything noted so far, so `notices` has to be cleared before the same notice is
    // awaited again.
    const auto heard = [&](const std::string& notice) {
        return stepUntil([&] { return notices.find(notice) != notices.npos; }, .2f);
    };
    const int before = UserPart::Coin();
    nyNative::SendToNative("applovin", "init");
    ASSERT_TRUE(heard("onadloaded"));

    nyNative::SendToNative("applovin", "showad", {{"placement", "7"}});
    ASSERT_TRUE(stepUntil([] { return shown("PhoneFilm"); }));
    bool closed = false;
    // Added after the film opened, and yet the first press has to go to the film alone.
    const engine::Hearing behind = InputManage::Add([&](int) { closed = true; });
    InputManage::pressed(true, false);
    ASSERT_TRUE(heard("onadhidden"));
    EXPECT_EQ(notices, "onadloaded onaddisplayed onadhidden ");
    EXPECT_FALSE(closed) << "a window that has opened behind the film";
    InputManage::pressed(true, false);
    EXPECT_TRUE(closed);

    notices.clear();
    nyNative::SendToNative("applovin", "showad", {{"placement", "7"}});
    ASSERT_TRUE(heard("onaddisplayed"));
    // Moves the server's time on, so that the film counts as watched without waiting.
    server.wind(5000);
    server->faults().order({.on = "EndFilm", .how = Fault::How::cut});
    ASSERT_TRUE(heard("onadhidden"));
    // The reward is told before the film goes, although the first answer to EndFilm was cut off.
    EXPECT_NE(notices.find("onuserrewarded onadhidden"), notices.npos) << notices;
    refresh();
    EXPECT_EQ(UserPart::Coin(), before + 300);

    // Nobody has to look at its end until the line is back.
    notices.clear();
    nyNative::SendToNative("applovin", "showad", {{"placement", "7"}});
    ASSERT_TRUE(heard("onaddisplayed"));
    server.wind(5000);
    server.stop();
    // With the server gone the film can still be closed; here the reward follows after onadhidden,
    // once the server is back.
    ASSERT_TRUE(stepUntil(filmIsOver));
    InputManage::pressed(true, false);
    ASSERT_TRUE(heard("onadhidden"));
    EXPECT_FALSE(shown("PhoneFilm"));
    server.start();
    ASSERT_TRUE(heard("onuserrewarded"));
    refresh();
    // Two watched films at 300 each; the one left early paid nothing.
    EXPECT_EQ(UserPart::Coin(), before + 600);

    notices.clear();
    server->faults().order({.on = "OpenFilm", .how = Fault::How::code, .amount = 1});
    nyNative::SendToNative("applovin", "showad", {{"placement", "7"}});
    EXPECT_TRUE(heard("onaddisplayfailed"));
    nyNative::RemoveListener("applovin");
}

TEST_F(DeskPhone, KnowsWhoHasLoggedIn) {
    SDK::FaceBook.Init();
    std::string results;
    const auto logIn = [&] { SDK::FaceBook.Login([&](bool success) { results += success ? "in " : "out "; }); };
    // Compares the whole record, so a callback that comes twice fails as well.
    const auto answered = [&](const char* all) { return stepUntil([&] { return results == all; }); };
    logIn();
    press("Cancel");
    EXPECT_TRUE(answered("out "));

    logIn();
    press("Log in");  // without a name
    ASSERT_TRUE(stepUntil([] { return button("Log in"); }));
    shown("PhoneSheet")->at("card/field").need<engine::InputField>().setText("Mia");
    press("Log in");
    EXPECT_TRUE(answered("out in "));
    EXPECT_NE(SDK::FaceBook.token, "");
    // The login has to outlive the stored preferences: the third call succeeds with no sheet.
    engine::Preferences::removeAll();  // as a change of account does
    logIn();
    EXPECT_TRUE(answered("out in in "));
    EXPECT_FALSE(shown("PhoneSheet"));
}

TEST_F(DeskPhone, AsksForTheMicrophone) {
    using namespace SDK::PMMgr;
    std::string answers;
    const auto note = [&](bool granted) { answers += granted ? "yes " : "no "; };
    const auto answered = [&](const char* all) { return stepUntil([&] { return answers == all; }); };
    AddPmListener("seat", [&](const std::string& permission) { answers += permission == PM_AUDIO ? "heard " : "?"; });
    // False means that the answer will come through `note`; once granted, the call returns true
    // and `note` stays silent, as the next comparison shows.
    EXPECT_FALSE(GetPer_AUDIO(note));
    press("Not now");
    EXPECT_TRUE(answered("no "));
    EXPECT_FALSE(GetPer_AUDIO(note));
    press("Allow");
    EXPECT_TRUE(answered("no heard yes "));
    EXPECT_TRUE(GetPer_AUDIO(note));
    EXPECT_EQ(engine::Preferences::text(OwnTalk), "0_open");
    RemovePmListener("seat");

    GetPermission("camera", note);
    press("Never");
    EXPECT_TRUE(answered("no heard yes no "));
    GetPermission("camera", note);
    EXPECT_TRUE(answered("no heard yes no no ")) << "without asking again";
}

TEST_F(DeskPhone, MakesInvitationsForThoseWhoMayInvite) {
    using namespace SDK::Firebase;
    Init();
    EXPECT_TRUE(stepUntil([] { return InviteCode() == "ABC"; }));
    // An empty code only recalls a link made before, and there is none yet.
    CreateLink("");
    stepFrame(0);
    stepFrame(0);
    EXPECT_EQ(shortLink, "");
    CreateLink("7PT");
    ASSERT_TRUE(stepUntil([] { return !shortLink.empty(); }));
    EXPECT_TRUE(shortLink.ends_with("/i/7PT"));
    const std::string mine = shortLink;
    // Pretends that another account plays: links are kept per Uid, so the first one must not show
    // until the Uid is back.
    ++UserPart::Uid;
    CreateLink("");
    EXPECT_EQ(shortLink, "") << "the links of whoever played before";
    --UserPart::Uid;
    CreateLink("");
    EXPECT_EQ(shortLink, mine);
}

}  // namespace
