/*
 * Enters matches of four and of two and checks that the notices for loading, a new round and a
 * logout show in each. The links, parts and panels are registered once, and then each scene is
 * loaded and started as the game does it. The logout outlasts the scenes, and the last part checks
 * it again when the app becomes active.
 */
#include "app/links.h"
#include "core/settings/settings.h"
#include "match/play/scene_game.h"
#include "tests/app/startup_fixture.h"
#include "ui/panels/panels.h"
#include "ui/panels/ui_root_manager.h"

namespace {

class MatchNotices : public StartupTest {
  protected:
    // Null stands for a missing node as well as a hidden one, so EXPECT_FALSE accepts both.
    static engine::Node* shown(const std::string& name) {
        engine::Node* node = engine::World::instance().findByName(name);
        return node && node->shown() ? node : nullptr;
    }
};

/// The lobby's panels are gone in a match, but the player still has to learn why nothing goes on.
TEST_F(MatchNotices, TellWhyTheMatchStandsStill) {
    useRealBundles();
    Settings::current().buildTagDigits = "0123456789";
    fillLinks();
    registerUiParts();
    registerUiPanels();
    add("entrance").add<UIRootManager>();
    // The same scene comes twice in a row, so the notices also have to work when a match of two
    // follows another.
    for (const char* scene : {"scene_game4", "scene_game", "scene_game"}) {
        SCOPED_TRACE(scene);
        bool open = false;
        HotFixProject::Manager::SceneMgr::LoadScene(scene, [&](bool) {
            scene_game::init(scene == std::string("scene_game") ? 2 : 4);
            open = true;
        });
        ASSERT_TRUE(stepUntil([&] { return open; }));
        EXPECT_TRUE(shown("LoadingPanel")) << "until the server has told the board";
        AppLink::instance().loading(false);
        EXPECT_FALSE(shown("LoadingPanel"));
        AppLink::instance().loading(true);
        EXPECT_TRUE(shown("LoadingPanel"));

        EXPECT_FALSE(shown("game_round"));
        scene_game::game_round->PlayRound();
        EXPECT_TRUE(shown("game_round"));

        EXPECT_FALSE(shown("ForbidPanel"));
        LoginPart::ins().LogOut();
        ASSERT_TRUE(stepUntil([] { return shown("ForbidPanel"); }));

        // A hint gives way to whatever asks for the player's eyes, from its first frame on.
        for (const char* covering : {"ConfirmPanel", "SettingsPanel", "game_props/pick", "game_skill/skill_hammer",
                                     "game_gift/SendGift", "ExpressionPenel/SetExpression/view"}) {
            engine::Node& cover = engine::World::instance().findByName("Canvas")->at(covering);
            const engine::Node& guide = *GuidePart::Ctrl->gameObject;
            cover.setActive(true);
            // No frame passes between the start of the hint and the check, so it has to be hidden
            // from the beginning. Uncovering it takes one step to show.
            GuidePart::Ctrl->PlayDrag({}, {104, 0}, 2);
            EXPECT_FALSE(guide.shown()) << covering;
            cover.setActive(false);
            engine::World::instance().step(.02f);
            EXPECT_TRUE(guide.shown()) << covering;
            GuidePart::Ctrl->Close();
        }
    }
    // Whoever comes back from the background is still logged out.
    AppLink::instance().isInit = true;
    HotFixProject::Game::OnActive();
    settle();
    // Someone who is logged out has no room to ask for, so coming back must not send the request
    // at all.
    EXPECT_EQ(server.asked("GetUserRoomInfo"), 0);
    EXPECT_TRUE(shown("ForbidPanel"));
}

}  // namespace
