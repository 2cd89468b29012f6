#include "app/scene_main.h"
#include "core/startup/lobby_link.h"
#include "tests/app/startup_fixture.h"
#include "ui/panels/ui_manager.h"
#include "ui/panels/ui_root_manager.h"

namespace {

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;
using Names = std::vector<std::string>;

template <const char* Name>
struct PlainPanel final : HotFixProject::Controller::BasePanelCtrl {
    static constexpr const char* ClassName = Name;
    void Init() override {}
};
constexpr char Home[] = "HomeCtrl", Frame[] = "MainCtrl", Tutorial[] = "GuideCtrl", VoiceRoom[] = "VoiceRoomCtrl",
               Props[] = "PropCtrl";

class Lobby : public StartupTest {
  protected:
    Lobby() {
        useRealBundles();
        add("entrance").add<UIRootManager>();
        addPanel<Home>(UILayers::Layer0);
        addPanel<Frame>(UILayers::Layer1);
        addPanel<VoiceRoom>(UILayers::Layer0);
        addPanel<Tutorial>(UILayers::LGame_CtrlUI);
        LobbyLink& link = LobbyLink::instance();
        const auto note = [this](const char* name) { return [=, this] { called.emplace_back(name); }; };
        link.RoomType = [this] { return room; };
        link.RefreshRoom = note("refresh");
        link.ReturnRoom = note("return");
        link.CheckReawrd = note("season");
        link.ManagePopPanelOpen = note("tier");
        link.PlayLockAnimation = note("unlocked");
    }
    ~Lobby() override { LobbyLink::instance() = {}; }

    template <const char* Name>
    static void addPanel(const UIRootManager::LayerObj& layer) {
        UIManager::Instance().Register<PlainPanel<Name>>(layer, "ui/loading.ab", "LoadingPanel");
    }
    /// What the lobby has done for the other rooms, and the panels that are open then.
    Names standing(void (*build)()) {
        called.clear();
        SceneMgr::LoadScene("scene_main", [build](bool) { build(); });
        EXPECT_TRUE(stepUntil([&] { return std::ranges::count(called, "season") == 1; }));
        settle();
        for (const char* panel : {Home, Frame, Tutorial, VoiceRoom, Props})
            if (UIManager::Instance().CheckOpen(panel)) called.emplace_back(panel);
        return called;
    }

    int room = 0;
    Names called;
};

TEST_F(Lobby, OpensWhereThePlayerSits) {
    const std::pair<int, Names> cases[] = {
        {Common::GptUnknown, {"season", "tier", "unlocked", Home, Frame, Tutorial}},
        {Common::GptIntegral, {"refresh", "season", "tier", "unlocked", Frame, Tutorial}},
        {Common::GptCoin, {"refresh", "season", "tier", "unlocked", Frame, Tutorial}},
        {Common::GptInvitation, {"return", "season", "tier", "unlocked", Frame, Tutorial}},
        {Common::GptChat, {"season", "tier", "unlocked", Frame, Tutorial, VoiceRoom}},
        {Common::GptChampion, {"season", "tier", "unlocked", Frame, Tutorial}},
    };
    for (const auto& [type, expected] : cases) {
        room = type;
        EXPECT_EQ(standing(scene_main::init), expected) << type;
    }
}

TEST_F(Lobby, AnotherMatchBeginsWithThePropsOrTheInvitation) {
    MatchPart::ins().gamePlayType = Common::GptInvitation;
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{"return", "season", Frame, Tutorial}));
    MatchPart::ins().gamePlayType = Common::GptIntegral;
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{"season", Home, Frame, Tutorial}))
        << "there is no choice of props";
    addPanel<Props>(UILayers::Layer0);
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{"season", Frame, Tutorial, Props}));
}

}  // namespace
