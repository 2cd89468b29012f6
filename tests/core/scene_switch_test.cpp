/*
 * Follows a scene from the request to the switch, by way of SceneMgr and LoadScenesManage. The
 * list opened collects the names that the World reports as switched to, and called collects the
 * finish callbacks that ran; comparing the two separates loading from opening. stepUntil() waits
 * for something that has to happen, settle() comes before checks that nothing more did.
 */
#include "core/resources/load_scenes_manage.h"
#include "core/resources/scene_mgr.h"
#include "tests/support/content_fixture.h"

namespace {

using HotFixProject::Manager::SceneMgr;
using Names = std::vector<std::string>;

class SceneSwitch : public ContentTest {
  protected:
    SceneSwitch() {
        for (const char* name : {"lobby", "duel"})
            packaged(std::string("scene/") + name + ".ab/scene/" + name + ".xml",
                     std::string("<screen name=\"") + name + "\"/>");
        engine::World::instance().onSceneChanged([this](const std::string& name) { opened.push_back(name); });
    }
    SceneMgr::Finish note(const std::string& who) {
        return [this, who](bool) { called.push_back(who); };
    }

    Names opened, called;
};

TEST_F(SceneSwitch, AllWaysLeadToTheSceneOnce) {
    SceneMgr::LoadScene("lobby", note("not ahead"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 1; }));

    SceneMgr::PreLoad("duel", note("ahead"));
    // This callback does not turn up in called: duel is already loading for the first PreLoad,
    // whose own callback stays. The LoadScene that follows is told as well, which makes three
    // calls with the one for lobby.
    SceneMgr::PreLoad("duel", note("a second time"));
    SceneMgr::LoadScene("duel", note("while it loads"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 3; }));

    SceneMgr::PreLoad("lobby", note("ahead again"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 4; }));
    settle();
    EXPECT_EQ(opened, (Names{"lobby", "duel"})) << "loading ahead must not switch";
    SceneMgr::LoadScene("lobby", note("loaded"));
    // lobby was loaded ahead, so a single step is enough for the switch.
    engine::World::instance().step(0);
    EXPECT_EQ(opened, (Names{"lobby", "duel", "lobby"})) << "in the next frame";
    EXPECT_EQ(called, (Names{"not ahead", "ahead", "while it loads", "ahead again", "loaded"}));
}

TEST_F(SceneSwitch, ScenesCanStayBesideEachOther) {
    SceneMgr::LoadScene("lobby", note("lobby"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 1; }));
    engine::Node& canvas = add("UIRootCanvas");
    LoadScenesManage::LoadScene("duel", note("duel"), "scene_main", &canvas);
    ASSERT_TRUE(stepUntil([&] { return called.size() == 2; }));
    EXPECT_EQ(opened, (Names{"lobby", "duel"}));
    EXPECT_FALSE(canvas.shown()) << "it stays, but is not seen";
    // No step lies between this call and the checks: scene_main was kept beside duel, so its
    // canvas only has to be shown again.
    LoadScenesManage::LoadScene("scene_main", note("back"));
    EXPECT_EQ(called.back(), "back") << "at once";
    EXPECT_TRUE(canvas.shown());
    // The list is static and would carry the canvas of this test into the next one.
    LoadScenesManage::CanvasList.clear();
}

/// The lobby loads the match's scene ahead, which may be open by the time that this begins.
TEST_F(SceneSwitch, LoadingTheOpenSceneAheadLeavesItAlone) {
    SceneMgr::LoadScene("duel", note("switch"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 1; }));
    SceneMgr::PreLoad("duel", note("ahead"));
    ASSERT_TRUE(stepUntil([&] { return called.size() == 2; }));
    settle();
    EXPECT_EQ(opened, Names{"duel"});
}

TEST_F(SceneSwitch, TheLastWishCounts) {
    SceneMgr::LoadScene("duel", note("first"));
    // This request replaces the one for duel, which neither opens nor calls back.
    SceneMgr::LoadScene("lobby", note("second"));
    ASSERT_TRUE(stepUntil([&] { return !called.empty(); }));
    settle();
    EXPECT_EQ(opened, Names{"lobby"});
    EXPECT_EQ(called, Names{"second"});

    // Something else that is loaded ahead meanwhile takes nothing away.
    SceneMgr::LoadScene("duel", note("third"));
    SceneMgr::PreLoad("lobby");
    ASSERT_TRUE(stepUntil([&] { return called.size() == 2; }));
    settle();
    EXPECT_EQ(opened, (Names{"lobby", "duel"}));
    SceneMgr::LoadScene("lobby", note("fourth"));
    engine::World::instance().step(0);
    EXPECT_EQ(opened.back(), "lobby") << "it is still there";
}

TEST_F(SceneSwitch, ASceneThatCannotBeReadIsTriedAgain) {
    // No such bundle exists yet. The switch is tried again until the file is there, while the
    // earlier callback of PreLoad is not called, even after the scene has opened.
    SceneMgr::PreLoad("late", note("ahead"));
    settle();
    SceneMgr::LoadScene("late", note("switch"));
    settle();
    EXPECT_EQ(called, Names{});
    packaged("scene/late.ab/scene/late.xml", "<screen name=\"late\"/>");
    ASSERT_TRUE(stepUntil([&] { return !called.empty(); }, .1f));
    EXPECT_EQ(called, Names{"switch"});
    EXPECT_EQ(opened, Names{"late"});
}

/// Nobody asked to be told, and still it must open.
TEST_F(SceneSwitch, WorksWithoutACallback) {
    SceneMgr::LoadScene("lobby", {});
    EXPECT_TRUE(stepUntil([&] { return opened == Names{"lobby"}; }));
}

}  // namespace
