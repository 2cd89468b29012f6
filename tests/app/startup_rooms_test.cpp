/*
 * Drives the start, the reconnect and the return from the background against a scripted server,
 * and checks which scenes open. A test sets the answer to GetUserRoomInfo, triggers one of these
 * ways in and steps the game's clock until the question has been asked and settled. Scenes are
 * often counted, since one that opens twice or needlessly is as wrong as a wrong one. State is
 * shared through singletons and static fields such as isInit and scene_anme, which have to be set
 * before the action that reads them.
 */
#include "app/links.h"
#include "app/steps.h"
#include "board/session/game_part.h"
#include "core/hub/application_manager.h"
#include "core/hub/part_mgr.h"
#include "core/startup/payment_link.h"
#include "match/steps.h"
#include "protocol/match/tessel.pb.h"
#include "tests/app/startup_fixture.h"

namespace {

using HotFixProject::Game;
using Names = std::vector<std::string>;

// Listens to PartMgr for both events, so events holds them in the order of sending, and an empty
// list proves that nothing was announced.
class StartupRooms : public StartupTest, public IPartListener {
  protected:
    StartupRooms() {
        for (const PartEvent event : {PartEvent::APP_NACTIVE, PartEvent::APP_ACTIVE})
            PartMgr::AddListener(*this, event);
        registerMatchSteps();
        registerAppSteps();
        fillLinks();
    }
    void OnPartEvent(PartEvent event, const engine::Data&) override { events.emplace_back(eventName(event)); }

    /// What the server knows of the user: no match without a mode.
    void knows(std::optional<int> mode) {
        // Without a mode the reply has no room session, and that means no match. Mode 0 is
        // something else: the session is there, with room 7, and only its mode is 0.
        Tessel::GetUserRoomInfoResp reply;
        if (mode) {
            reply.mutable_room_session()->set_room_id(7);
            reply.mutable_room_session()->set_game_room_mode(static_cast<Common::GameRoomMode>(*mode));
            reply.mutable_room_session()->set_game_play_type(Common::GptCoin);
        }
        server.put("GetUserRoomInfo", reply);
    }
    /// The game server has found a match of two.
    static void find() {
        // Goes straight to MatchPart and leaves the server's scripted answer alone, so the two can
        // contradict each other.
        GameMatchCommon::GameMatchResult found;
        found.set_matched(true);
        found.mutable_room_session()->set_room_id(7);
        found.mutable_room_session()->set_game_room_mode(Common::GrmTwoPlayers);
        for (int i = 0; i < 2; ++i) found.add_players();
        MatchPart::ins().match_result(found);
    }
    /// Does something that asks for the user's room, and waits until everything has come of the answer.
    void andSettle(const std::function<void()>& action) {
        const long before = server.asked("GetUserRoomInfo");
        action();
        // Who comes back asks a moment later.
        nyFramework::ny_update::Step(.05f);
        // However slow the server is, in the game no time passes.
        EXPECT_TRUE(stepUntil([&] { return server.asked("GetUserRoomInfo") > before; }, 0));
        settle();
    }

    /// The start's own question, until it is done with.
    void askWhileStarting(const std::function<void()>& meanwhile = [] {}) {
        // Stays set on return: a test that goes on to the end of the start resets it itself.
        // meanwhile runs after the step has begun and before the wait for its report.
        AppLink::instance().starting = true;
        bool done = false;
        StartupSteps::instance().run("checkInGame", [&](bool) { done = true; });
        meanwhile();
        EXPECT_TRUE(stepUntil([&] { return done; }));
    }
    // Carries an error code and no room session. Whoever looked only for the session would take it
    // for the answer to a player without a match.
    static Tessel::GetUserRoomInfoResp tooOften() {
        Tessel::GetUserRoomInfoResp reply;
        reply.mutable_resp_head()->set_code(CommonRsp::CommonErrorRateLimit);
        return reply;
    }

    Names events;
};

constexpr std::pair<int, const char*> modes[] = {
    {Common::GrmTwoPlayers, "scene_game"}, {Common::GrmFourPlayers, "scene_game4"}, {0, "scene_game4"}};

TEST_F(StartupRooms, StartingUpEndsWhereThePlayerIs) {
    const auto sceneAfterStart = [&] {
        bool done = false;
        StartupSteps::instance().run("checkInGame", [&](bool) { done = true; });
        EXPECT_TRUE(stepUntil([&] { return done; }));
        Game::init_finish();
        return scenes().back();
    };
    for (const auto& [mode, scene] : modes) {
        knows(mode);
        EXPECT_EQ(sceneAfterStart(), scene) << mode;
        EXPECT_EQ(MatchPart::ins().pCount, mode == Common::GrmTwoPlayers ? 2 : 4);
        EXPECT_EQ(MatchPart::ins().gamePlayType, Common::GptCoin);
    }
    knows({});
    EXPECT_EQ(sceneAfterStart(), "scene_main");
    EXPECT_EQ(MatchPart::ins().roomSes, nullptr);
    server.take("GetUserRoomInfo");
    EXPECT_EQ(sceneAfterStart(), "scene_main") << "no answer is no match";
}

TEST_F(StartupRooms, AReconnectLeadsIntoTheMatchOrOutOfIt) {
    for (const auto& [mode, scene] : modes) {
        knows(mode);
        // Two neighbouring modes share scene_game4, so the name alone could not tell a new opening
        // from the one before. The growing count does.
        const std::size_t before = scenes().size();
        AppLink::instance().onSignSuc();
        ASSERT_TRUE(stepUntil([&] { return scenes().size() > before; }));
        EXPECT_EQ(scenes().back(), scene) << mode;
        EXPECT_FALSE(MatchPart::ins().isMatch);
    }

    // The match has ended meanwhile.
    knows({});
    // The last round of the loop left a session in MatchPart. While game_init is set, the answer
    // of no match must neither change the scene nor clear that session.
    std::size_t before = scenes().size();
    sceneLoader::scene_anme = "scene_game";
    GuidePart::game_init = true;
    andSettle(AppLink::instance().onSignSuc);
    EXPECT_EQ(scenes().size(), before) << "the tutorial's match is none of the server's";
    EXPECT_NE(MatchPart::ins().roomSes, nullptr);

    GuidePart::game_init = false;
    AppLink::instance().onSignSuc();
    ASSERT_TRUE(stepUntil([&] { return scenes().size() > before; }));
    EXPECT_EQ(scenes().back(), "scene_main");
    EXPECT_EQ(MatchPart::ins().roomSes, nullptr);

    before = scenes().size();
    sceneLoader::scene_anme = "scene_main";
    andSettle(AppLink::instance().onSignSuc);
    EXPECT_EQ(scenes().size(), before) << "who is in the lobby stays there";
}

TEST_F(StartupRooms, TheBackgroundMattersOnlyAfterStartingUp) {
    // isInit is still false, so leaving and returning send no event and ask nothing, although the
    // server knows of a match.
    knows(Common::GrmTwoPlayers);
    Game::OnNactive();
    Game::OnActive();
    settle();
    EXPECT_EQ(events, Names{});
    EXPECT_EQ(server.asked("GetUserRoomInfo"), 0);

    AppLink::instance().isInit = true;
    Game::OnNactive();
    EXPECT_EQ(events, Names{"APP_NACTIVE"});
    Game::OnActive();
    EXPECT_EQ(events, (Names{"APP_NACTIVE", "APP_ACTIVE"})) << "without waiting for the server";
    ASSERT_TRUE(stepUntil([&] { return !scenes().empty() && server.asked("GetSeverTime") > 0; }));
    EXPECT_EQ(scenes(), Names{"scene_game"});

    // Without an answer the player stays where he is; without a match he goes back to the lobby.
    server.take("GetUserRoomInfo");
    andSettle(Game::OnActive);
    EXPECT_EQ(scenes(), Names{"scene_game"});
    knows({});
    Game::OnActive();
    ASSERT_TRUE(stepUntil([&] { return scenes().size() == 2; }));
    EXPECT_EQ(scenes().back(), "scene_main");
    andSettle(Game::OnActive);
    EXPECT_EQ(scenes().size(), 2u);
}

TEST_F(StartupRooms, NothingWakesUpForWhoIsSignedOut) {
    AppLink::instance().isInit = true;
    // After paying, a return asks for SignIn half a second later. The whole second stepped below
    // goes past that moment, so a count of 0 means that the question was dropped and is not just
    // late.
    PaymentLink::instance().isPay = true;
    LoginPart::ins().LogOut();
    Game::OnActive();
    nyFramework::ny_update::Step(1);
    settle();
    EXPECT_EQ(events, Names{});
    EXPECT_EQ(server.asked("SignIn"), 0) << "he would sign out the device that he plays on";
    PaymentLink::instance().isPay = false;

    // The notice has waited for him.
    LoginPart::ins().loggedOut = false;
    // He comes back signed in and is signed out before any time has passed. The room is asked for
    // a moment after the return, and by then the question must have been given up.
    Game::OnActive();
    LoginPart::ins().LogOut();
    settle();
    EXPECT_EQ(server.asked("GetUserRoomInfo"), 0);
}

/// There is no lobby yet in which the search could show, and the server's answer may be older than the match.
TEST_F(StartupRooms, AMatchThatIsFoundDuringTheStartIsWhereItEnds) {
    knows({});
    // The server says that there is no match while find() brings one. The found match must outlast
    // this answer, then a missing one, then an error.
    askWhileStarting(find);
    // Whoever hears of it before he asks may get no answer.
    server.take("GetUserRoomInfo");
    askWhileStarting();
    server.put("GetUserRoomInfo", tooOften());
    askWhileStarting();
    // Two seconds are enough for a found match to open its scene outside the start, as the end of
    // this test shows.
    nyFramework::ny_update::Step(2);
    EXPECT_EQ(scenes(), Names{}) << "while the steps run";
    AppLink::instance().starting = false;
    Game::init_finish();
    EXPECT_EQ(scenes(), Names{"scene_game"});

    MatchPart::ins().roomSes = nullptr;
    Game::init_finish();
    find();
    nyFramework::ny_update::Step(2);
    EXPECT_EQ(scenes(), (Names{"scene_game", "scene_main", "scene_game"})) << "on the way to the lobby";
}

TEST_F(StartupRooms, AnAnswerCountsIfItIsOneAndStillTrue) {
    AppLink::instance().isInit = true;
    sceneLoader::scene_anme = "scene_game";
    server.put("GetUserRoomInfo", tooOften());
    andSettle(AppLink::instance().onSignSuc);
    EXPECT_EQ(scenes(), Names{});
    // A return has nothing to do for who is in no match, but the reconnect before it has.
    knows({});
    andSettle([] {
        AppLink::instance().onSignSuc();
        Game::OnActive();
    });
    EXPECT_EQ(scenes(), Names{"scene_main"});

    andSettle([] {
        Game::OnActive();
        // This step sends the question while there is no match yet. The match found next outdates
        // the answer, which must not lead back to the lobby.
        nyFramework::ny_update::Step(.05f);
        find();
    });
    nyFramework::ny_update::Step(2);
    EXPECT_EQ(scenes(), (Names{"scene_main", "scene_game"})) << "it was asked for before the match was found";
}

/// The search shows for a moment who was found, and its notice may have waited for the player to come back.
TEST_F(StartupRooms, AMatchThatWasFoundMeanwhileOpensOnceIfItStillRuns) {
    AppLink::instance().isInit = true;
    const struct {
        const char* name;
        bool runs, noticeFirst;
        const char* scene;
    } cases[] = {{"the notice first", true, true, "scene_game"},
                 {"the answer first", true, false, "scene_game"},
                 {"it is over", false, true, "scene_main"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        MatchPart::ins().roomSes = nullptr;
        c.runs ? knows(Common::GrmTwoPlayers) : knows({});
        const std::size_t before = scenes().size();
        Game::OnNactive();
        // With noticeFirst the match is found before the return has asked. Otherwise find() comes
        // once everything has settled, when the answer has already opened the scene.
        andSettle([&] {
            Game::OnActive();
            if (c.noticeFirst) find();
        });
        EXPECT_EQ(scenes().size(), before + 1) << "at once";
        if (!c.noticeFirst) find();
        // Gives an opening that was only put off the time to show: with 3 scenes before, there
        // must still be 4.
        nyFramework::ny_update::Step(2);
        EXPECT_EQ(scenes().size(), before + 1);
        EXPECT_EQ(scenes().back(), c.scene);
    }
}

TEST_F(StartupRooms, AMatchThatEndsBeforeItsSceneIsThereLeadsBackToTheLobby) {
    useRealBundles();
    // A test before this one may have ended while the match's scene was on its way: it would never come.
    HotFixProject::Manager::SceneMgr::PreLoad("scene_login");
    int begun = 0;
    // Has to stay at 0, since the match is left in the same frame in which its scene was ordered.
    MatchPart::ins().sceneLoaded = [&](int) { ++begun; };
    RoomCommon::RoomSession session;
    session.set_game_room_mode(Common::GrmTwoPlayers);
    MatchPart::ins().adopt(session);
    MatchPart::ins().openMatch();
    MatchPart::ins().leave();
    ASSERT_TRUE(stepUntil([&] { return scenes().back() == "scene_main"; }));
    EXPECT_EQ(begun, 0);
}

/// However long the server keeps silent.
TEST_F(StartupRooms, ALostAnswerTakesNobodyOutOfHisMatch) {
    server.take("GetUserRoomInfo");
    sceneLoader::scene_anme = "scene_game";
    andSettle(AppLink::instance().onSignSuc);
    EXPECT_EQ(scenes(), Names{});
    knows(Common::GrmTwoPlayers);
    // Nothing in the test asks again here. The lost question has to repeat itself, and these two
    // seconds give it the chance.
    nyFramework::ny_update::Step(2);
    ASSERT_TRUE(stepUntil([&] { return !scenes().empty(); }));
    EXPECT_EQ(scenes(), Names{"scene_game"});
}

/// His result is still to be read.
TEST_F(StartupRooms, AReconnectAfterTheEndLeavesThePlayerWhereHeIs) {
    knows({});
    sceneLoader::scene_anme = "scene_game";
    // Without this flag the answer of no match would take him from scene_game to the lobby.
    // openLobby clears it, so it is not carried on.
    GamePart::isOver = true;
    andSettle(AppLink::instance().onSignSuc);
    EXPECT_EQ(scenes(), Names{});
    AppLink::instance().openLobby(false);
    EXPECT_FALSE(GamePart::isOver);
}

TEST_F(StartupRooms, WhoComesBackFromPayingOnlyGetsHisBalanceRead) {
    AppLink::instance().isInit = true;
    PaymentLink::instance().isPay = true;
    Game::OnActive();
    EXPECT_EQ(events, Names{"APP_ACTIVE"});
    EXPECT_FALSE(PaymentLink::instance().isPay);
    const double begun = nyFramework::ny_update::TotalTime;
    ASSERT_TRUE(stepUntil([&] { return server.asked("SignIn") == 1; }));
    EXPECT_GE(nyFramework::ny_update::TotalTime - begun, .5f);
    EXPECT_EQ(server.asked("GetUserRoomInfo"), 0);
    // The first return has used up isPay, so this one asks for the room again.
    andSettle(Game::OnActive);
}

}  // namespace
