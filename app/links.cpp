/*
 * Connects the lower modules to the code above them by storing functions in their link objects, so
 * that they can open scenes, panels and matches without including them. fillLinks has to run
 * before anything calls through those links. The two functions at the end leave a wish in
 * scene_main::onFirstEnter for the lobby to carry out.
 */
#include "app/links.h"

#include <stdexcept>

#include "account/account_link.h"
#include "account/login_part.h"
#include "account/user_part.h"
#include "app/game.h"
#include "app/scene_login.h"
#include "app/scene_main.h"
#include "board/session/game_part.h"
#include "core/resources/scene_mgr.h"
#include "core/startup/app_link.h"
#include "economy/owned/economy_link.h"
#include "match/guide/guide_part.h"
#include "match/play/client_match_link.h"
#include "match/play/scene_game.h"
#include "match/rooms/room_match_part.h"
#include "match/search/match_part.h"
#include "net/socket/push_routes.h"
#include "net/socket/session_link.h"
#include "ui/panels/forbid_ctrl.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"
#include "ui/panels/ui_root_manager.h"

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;

namespace {

// The match is left before the scene changes. `again` chooses PlayInit instead of init once the
// scene is loaded.
void openLobby(bool again) {
    MatchPart::ins().leave();
    SceneMgr::LoadScene("scene_main", [again](bool) { again ? scene_main::PlayInit() : scene_main::init(); });
}

}  // namespace

void fillLinks() {
    AppLink& app = AppLink::instance();
    app.addUIRoot = [](engine::Node& entrance) { entrance.add<UIRootManager>(); };
    app.GameStart = [] { HotFixProject::Game::GameStart(); };
    app.GameInit = [](int stage, std::function<void()> callback) {
        HotFixProject::Game::GameInit(stage, std::move(callback));
    };
    app.onSignSuc = scene_login::onSignSuc;
    app.openLobby = openLobby;

    AccountLink& account = AccountLink::instance();
    account.toast = [](int text) { HotFixProject::Controller::showToast(text); };
    account.toastOfCode = [](int code) { HotFixProject::Controller::showToastOfCode(code); };

    account.showLoggedOut = [](std::function<void()> shown) {
        using HotFixProject::Controller::ForbidCtrl;
        // The text is sent from the callback of Open, when there is a panel to receive it, and
        // `shown` is told after that.
        UIManager::Instance().Open<ForbidCtrl>([shown = std::move(shown)](bool) {
            UIManager::Instance().OnMessage<ForbidCtrl>(ForbidCtrl::TextId, LoginPart::LoggedOutText);
            shown();
        });
    };

    EconomyLink& economy = EconomyLink::instance();
    // Without a guide controller nobody is being guided; the pointer is tested first.
    economy.isGuided = [] { return GuidePart::Ctrl && GuidePart::Ctrl->isOpen; };
    // The scene that comes next must not let the player go on without a session.
    UIManager::Instance().onInit = [] {
        if (LoginPart::ins().loggedOut) AccountLink::instance().showLoggedOut([] {});
    };

    GamePart::LINK = std::make_shared<ClientMatchLink>();
    // The session is read anew at each call, so a room that is joined or left later is seen.
    SessionLink::instance().room = [] { return MatchPart::ins().roomSes; };
    MatchPart::ins().Init();
    MatchPart::ins().sceneLoaded = [](int seats) {
        RoomMatchPart::ins().RoomRelease();
        scene_game::init(seats);
    };
}

// Shares its slot with openInLobby: whichever is called last replaces the other's wish.
void askForMatchInLobby(int players) {
    scene_main::onFirstEnter = [players] {
        MatchPart::ins().pCount = players;
        MatchPart::ins().MatchSegment();
    };
}

void openInLobby(const std::string& panel) {
    // Only the part before '=' names the panel: "Name=3" gives "Name", and without '=' find
    // returns npos, which keeps the whole word. The full text still goes to PanelContents::open.
    const std::string name = panel.substr(0, panel.find('='));
    // Checked now rather than in the lobby, so a misspelt name is told to the caller at once.
    if (!UIManager::Instance().isRegistered(name)) throw std::runtime_error("there is no panel called " + name);
    scene_main::onFirstEnter = [panel] { PanelContents::open(panel); };
}
