/*
 * Loads the lobby scene with panels that do nothing and compares which of them are open. The
 * fixture registers those panels under the names that the lobby opens and fills the parts it
 * consults, such as the room, the waiting reward and the account. standing() loads the scene, runs
 * one of the scene's start functions and returns the open panels. The parts are shared by the
 * whole process, so the destructor empties what the tests have set.
 */
#include "account/user_part.h"
#include "app/scene_main.h"
#include "match/rooms/room_match_part.h"
#include "match/rooms/room_part.h"
#include "progress/segment_part.h"
#include "social/models/invite_room_part.h"
#include "social/models/voice_chat_part.h"
#include "tests/app/startup_fixture.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/panels/ui_root_manager.h"

namespace {

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;
using Names = std::vector<std::string>;

// The name is a template argument, so each panel becomes a type of its own with its own ClassName.
// A string literal cannot be such an argument, which is why the names below are arrays.
template <const char* Name>
struct PlainPanel final : HotFixProject::Controller::BasePanelCtrl {
    static constexpr const char* ClassName = Name;
    void Init() override {}
};
constexpr char Home[] = "HomeCtrl", Frame[] = "MainCtrl", VoiceRoom[] = "VoiceRoomCtrl", Props[] = "PropCtrl",
               TierUp[] = "SegmentUpCtrl", Match[] = "Match2Ctrl", Duels[] = "InviteRoomCtrl",
               FirstPay[] = "FirstPayCtrl", Rating[] = "EvaluateCtrl";

class Lobby : public StartupTest {
  protected:
    // Props, FirstPay and Rating stay unregistered here, and a test that wants them adds them
    // itself. Without the fresh UIManager, panels of an earlier test would still be known.
    Lobby() {
        useRealBundles();
        UIManager::Instance() = {};  // the tests before may have known more panels
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        add("entrance").add<UIRootManager>();
        addPanel<Home>(UILayers::Layer0);
        addPanel<Frame>(UILayers::Layer1);
        addPanel<VoiceRoom>(UILayers::Layer0);
        addPanel<TierUp>(UILayers::Layer4);
        addPanel<Match>(UILayers::Layer2);
        addPanel<Duels>(UILayers::Layer3);
        rewardWaits(true);
        InviteRoomPart::ins().RoomData = std::make_shared<GameHallCommon::InviteRoomData>();
        VoiceChatPart::ins().roomInfo = std::make_shared<VoiceChatPart::Room>();
    }
    ~Lobby() override {
        InviteRoomPart::ins().RoomData = nullptr;
        VoiceChatPart::ins().roomInfo = nullptr;
        RoomPart::ins().update_roomInfo(nullptr);
        RoomMatchPart::ins().RoomRelease();
        rewardWaits(false);
    }

    // The event is sent after the list has changed, so that whoever listens finds the new state. A
    // single entry with its default values is enough to count as a waiting reward.
    static void rewardWaits(bool waits) {
        SegmentPart& tiers = SegmentPart::ins();
        tiers.SegmentReworadList.clear();
        if (waits) tiers.SegmentReworadList.push_back(std::make_shared<SegmentPart::SegmentReworadData>());
        tiers.OnPartEvent(PartEvent::CHANGE_SEGMENT_HIGHEST, {});
    }

    template <const char* Name>
    static void addPanel(const UIRootManager::LayerObj& layer) {
        UIManager::Instance().Register<PlainPanel<Name>>(layer, "ui/loading.ab", "LoadingPanel");
    }
    /// The panels that are open then.
    static Names standing(void (*build)()) {
        // A test may load the scene several times, and Frame may still be open from the time
        // before. Only after begun is set does an open Frame belong to this load.
        bool begun = false;
        SceneMgr::LoadScene("scene_main", [&](bool) {
            build();
            begun = true;
        });
        EXPECT_TRUE(stepUntil([&] { return begun && UIManager::Instance().CheckOpen(Frame); }));
        settle();
        return openPanels();
    }
    static Names openPanels() {
        Names open;
        // The result follows this list, not the order of opening, so expected names have to be
        // written in the same order: Frame, VoiceRoom, TierUp.
        for (const char* panel : {Home, Frame, VoiceRoom, Props, TierUp, Match, Duels, FirstPay, Rating})
            if (UIManager::Instance().CheckOpen(panel)) open.emplace_back(panel);
        return open;
    }
};

TEST_F(Lobby, OpensWhereThePlayerSits) {
    const std::pair<Common::GamePlayType, Names> cases[] = {
        {Common::GptUnknown, {Home, Frame, TierUp}},   {Common::GptIntegral, {Frame, TierUp, Match}},
        {Common::GptCoin, {Frame, TierUp, Match}},     {Common::GptInvitation, {Frame, TierUp, Duels}},
        {Common::GptChat, {Frame, VoiceRoom, TierUp}}, {Common::GptChampion, {Frame, TierUp}},
    };
    for (const auto& [type, expected] : cases) {
        // Each round replaces the whole room, so nothing of the previous type is left in it.
        // TierUp appears in each row because the fixture lets a reward wait.
        RoomPart::Info room;
        room.set_game_play_type(type);
        room.set_game_room_mode(Common::GrmTwoPlayers);
        RoomPart::ins().update_roomInfo(&room);
        RoomMatchPart::ins().RoomData = std::make_shared<GameHallCommon::NormalMatchRoomData>();
        EXPECT_EQ(standing(scene_main::init), expected) << type;
    }
}

TEST_F(Lobby, ItsPopupsTakeTurns) {
    addPanel<FirstPay>(UILayers::Layer4);
    addPanel<Rating>(UILayers::Layer4);
    auto& career = *UserPart::userinfo->mutable_extend_info()->mutable_game_status();
    career.set_game_played(6);
    career.set_starts_earned(18);
    // Three popups are due, but only the first is open. Each ClosePop() makes room for the next:
    // FirstPay, then TierUp, then Rating.
    EXPECT_EQ(standing(scene_main::init), (Names{Home, Frame, FirstPay}));
    PopManager::ins().ClosePop();
    EXPECT_EQ(openPanels(), (Names{Home, Frame, TierUp}));
    // A search has ended.
    SegmentPart::ins().ManagePopPanelOpen();
    PopManager::ins().ClosePop();
    EXPECT_EQ(openPanels(), (Names{Home, Frame, Rating}));
    // With the reward gone TierUp has no reason to return, and asking for popups again must not
    // bring back FirstPay or Rating either.
    rewardWaits(false);
    SegmentPart::ins().ManagePopPanelOpen();
    PopManager::ins().ClosePop();
    EXPECT_EQ(openPanels(), (Names{Home, Frame})) << "nobody is asked twice";
}

TEST_F(Lobby, AnotherMatchBeginsWithThePropsOrTheInvitation) {
    MatchPart::ins().gamePlayType = Common::GptInvitation;
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{Frame, Duels}));
    MatchPart::ins().gamePlayType = Common::GptIntegral;
    // Props is not registered yet, so the start falls back to Home. Once addPanel() has made it
    // known, the same play type opens Props in Home's place.
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{Home, Frame})) << "there is no choice of props";
    addPanel<Props>(UILayers::Layer0);
    EXPECT_EQ(standing(scene_main::PlayInit), (Names{Frame, Props}));
}

}  // namespace
