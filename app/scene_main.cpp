/*
 * Builds the lobby in two stages: a shared preparation keeps the old picture, starts the music and
 * preloads the panels needed first, and a callback then opens the panels that fit the player's
 * state. init chooses them by the room in which he sits, PlayInit by the kind of match that
 * MatchPart holds. Both end by starting a timer that waits for the lobby to stand still and then
 * preloads further panels and the match scene. The kept picture and that timer use the same test,
 * each with a count of its own.
 */
#include "app/scene_main.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/resources/scene_mgr.h"
#include "core/tools/loger.h"
#include "engine/host/window.h"
#include "engine/scene/background.h"
#include "match/guide/guide_part.h"
#include "match/rooms/room_match_part.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "progress/unlock_part.h"
#include "social/invite/invite_room_ctrl.h"
#include "social/models/held_room.h"
#include "social/models/invite_room_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;

namespace {

constexpr int LobbyMusic = 1_sound;

/// Panels of modules that the client does not have yet are passed over.
bool open(const char* panel) {
    // The answer tells whether the panel is registered, not whether it has opened. PlayInit needs
    // it to fall back on the home screen.
    const bool known = UIManager::Instance().isRegistered(panel);
    if (known) UIManager::Instance().Open(panel);
    return known;
}

/// The player sees where he is, with everything that belongs there.
bool stands() {
    UIManager& panels = UIManager::Instance();
    if (!panels.CheckOpen("MainCtrl") || !panels.allShown() || engine::anythingOnItsWay()) return false;
    // The frame alone shows nothing.
    if (!panels.CheckCtrl(UILayers::Layer0) && !panels.CheckCtrl(UILayers::Layer2) &&
        !panels.CheckCtrl(UILayers::Layer3))
        return false;
    // The cast gives null when there is no such controller or it has another type, and then
    // friends hold nothing up. An open screen counts once it is complete.
    const auto friends = std::dynamic_pointer_cast<HotFixProject::Controller::InviteRoomCtrl>(
        panels.GetCtrl(InviteRoomPart::Screen, false));
    return !friends || !friends->isOpen || friends->isComplete();
}

/// Some times in a row, since what comes may ask for more.
struct StandsStill {
    int times = 0;
    bool operator()() {
        constexpr int Enough = 3;
        // One look that fails sets the count back to zero: after yes, yes, no, yes, yes, yes the
        // answer turns true at the sixth look.
        times = stands() ? times + 1 : 0;
        return times >= Enough;
    }
};

void preload(const char* panel) {
    UIManager& panels = UIManager::Instance();
    const auto known = panels.GetCtrl(panel, false);
    // One that is on its way to be shown must not become a hidden one.
    const bool loading = known && known->State == HotFixProject::Manager::UIState::Loading;
    if (panels.isRegistered(panel) && !loading) panels.PreLoad(panel);
}

}  // namespace

// goOn runs within this call when none of the needed panels is registered, and otherwise from the
// callback that brings the count down to zero.
void scene_main::setUp(std::initializer_list<const char*> needed, const std::function<void()>& goOn) {
    // Until then what he sees already is the better picture.
    engine::keepPicture(StandsStill());
    UIManager& panels = UIManager::Instance();
    panels.Init();
    SpriteManager::fetchProps();
    DataManager::PlaySound(LobbyMusic, -1);

    // Names without a registered panel are left out before the counting. No callback would come
    // for them, and the count would stay above zero.
    std::vector<std::string> known;
    for (const char* panel : needed)
        if (panels.isRegistered(panel)) known.emplace_back(panel);
    if (known.empty()) return goOn();
    // The count is complete before the first preload starts, so a callback that comes at once
    // cannot reach zero too early. It is shared because the callbacks may outlive this call.
    const auto missing = std::make_shared<std::size_t>(known.size());
    for (const std::string& panel : known)
        panels.PreLoad(panel, [missing, goOn](bool) {
            // The callback's flag is ignored, so a panel counts as answered whichever value it
            // brings.
            if (--*missing == 0) goOn();
        });
}

void scene_main::fetch() {
    SceneMgr::PreLoad("scene_main");
    for (const char* panel : {"MainCtrl", "HomeCtrl"}) UIManager::Instance().Fetch(panel);
}

void scene_main::init() {
    Loger::Debug("========= scene_main 初始化=============");
    setUp({"MainCtrl", "InviteRoomCtrl"}, [] {
        GuidePart::Init();
        showWhereThePlayerIs();
        open("MainCtrl");
        SeasonPart::ins().CheckReawrd();
        SegmentPart::ins().ManagePopPanelOpen();
        UnLockPart::ins().PlayLockAnimation();
        preload_ui();
        // The callback is taken out before it is called, so a later init finds null, even one that
        // the callback itself sets off.
        if (const auto first = std::exchange(onFirstEnter, nullptr)) first();
    });
}

void scene_main::showWhereThePlayerIs() {
    const Common::GamePlayType room = RoomPart::ins().RoomType();
    Loger::Debug(room ? "在房间中" : "不在房间中");
    switch (room) {
        case Common::GptUnknown:
            open("HomeCtrl");
            break;
        case Common::GptIntegral:
        case Common::GptCoin:
            RoomMatchPart::ins().RefreshRoom();
            break;
        case Common::GptInvitation:
            InviteRoomPart::ins().ReturnRoom();
            break;
        case Common::GptChat:
            returnToHeldRoomOr([] { open("HomeCtrl"); });
            break;
        // Other kinds open no panel here; the frame still comes from init.
        default:
            break;
    }
}

void scene_main::test_init() {
    static bool istest = false;
    // The exchange lets the first call through and turns later ones away, so there is no second
    // timer.
    if (std::exchange(istest, true)) return;
    nyFramework::ny_update::doInterval(
        "test_init_scene", [](int) { SceneMgr::LoadScene("scene_main", [](bool) { init(); }); }, 3, -1);
}

void scene_main::PlayInit() {
    setUp({"MainCtrl", "PropCtrl"}, [] {
        GuidePart::Init();
        open("MainCtrl");
        const MatchPart& match = MatchPart::ins();
        // Who came back into a match and lost it has forgotten its bet.
        const bool asksForBet = match.gamePlayType == Common::GptCoin && match.coinCount <= 0;
        // A coin match with a coinCount of 0 asks for PlaceBetsIconCtrl, one with 50 for PropCtrl.
        // If the chosen panel is not registered, the home screen takes its place.
        if (match.gamePlayType == Common::GptInvitation)
            InviteRoomPart::ins().ReturnRoom();
        else if (!open(asksForBet ? "PlaceBetsIconCtrl" : "PropCtrl"))
            open("HomeCtrl");
        SeasonPart::ins().CheckReawrd();
        preload_ui();
    });
}

void scene_main::preload_ui() {
    constexpr const char* Key = "scene_main_preload_ui";
    constexpr float LookSeconds = .1f, SecondsForTabs = 1;
    constexpr int Looks = 30;
    const auto isHere = [] { return UIManager::Instance().CheckOpen("MainCtrl"); };
    const auto preloadTabs = [isHere] {
        // Asked again, because the player may have left the lobby in the second that has passed.
        if (!isHere()) return;
        for (const char* tab : {"SegmentCtrl", "StoreCtrl", "VoiceChatCtrl"}) preload(tab);
    };
    // The lobby itself comes first, if it comes soon.
    const auto look = [isHere, preloadTabs, still = StandsStill()](int number) mutable {
        // At ten looks a second the waiting ends after about three seconds, even if the lobby
        // never stands still. still() comes first in the condition, so that it counts at every
        // look.
        if (!still() && number < Looks) return;
        // The interval ends before the player's place is checked, so it also stops when he has
        // left the lobby.
        nyFramework::ny_update::RemoveInterval(Key);
        if (!isHere()) return;
        for (const char* panel :
             {"LoadingCtrl", "PropCtrl", "GoodsCtrl", "UserCenterCtrl", "ChatRoomCtrl", "SocialCtrl"})
            preload(panel);
        SceneMgr::PreLoad("scene_game");
        // The other tabs are a tap away.
        nyFramework::ny_update::doLater(Key, preloadTabs, SecondsForTabs);
    };
    nyFramework::ny_update::doInterval(Key, look, LookSeconds);
}
