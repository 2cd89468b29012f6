#include "app/links.h"

#include "account/account_link.h"
#include "account/login_part.h"
#include "account/user_part.h"
#include "app/game.h"
#include "app/scene_main.h"
#include "board/session/game_part.h"
#include "core/app_link.h"
#include "core/scene_mgr.h"
#include "match/guide_part.h"
#include "match/match_link.h"
#include "match/match_part.h"
#include "net/clients/user_status.h"
#include "net/push_routes.h"
#include "net/session_link.h"
#include "ui/forbid_ctrl.h"
#include "ui/hint_ctrl.h"
#include "ui/ui_manager.h"
#include "ui/ui_root_manager.h"

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;

namespace {

void openLobby(bool) {
    SceneMgr::LoadScene("scene_main", [](bool) { scene_main::init(); });
}

/// After a reconnect: into the match that the server knows of, or out of the one that it has forgotten.
void checkRoom() {
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    GClientUserStatus::GetUserRoomInfo(request, [](const std::shared_ptr<Tessel::GetUserRoomInfoResp>& reply) {
        MatchPart& match = MatchPart::ins();
        if (reply && reply->has_room_session()) {
            match.adopt(reply->room_session());
            match.isMatch = false;
            return match.openMatch();
        }
        if (GuidePart::game_init) return;
        if (match.roomSes) GamePart::ClearGame();
        match.roomSes = nullptr;
        if (sceneLoader::scene_anme == "scene_main") return MatchPart::closePanels();
        openLobby(false);
    });
}

}  // namespace

void fillLinks() {
    AppLink& app = AppLink::instance();
    app.addUIRoot = [](engine::Node& entrance) { entrance.add<UIRootManager>(); };
    app.GameStart = [] { HotFixProject::Game::GameStart(); };
    app.GameInit = [](int stage, std::function<void()> callback) {
        HotFixProject::Game::GameInit(stage, std::move(callback));
    };
    app.onSignSuc = checkRoom;
    app.openLobby = openLobby;

    AccountLink& account = AccountLink::instance();
    account.toast = [](int text) { HotFixProject::Controller::showToast(text); };
    account.toastOfCode = [](int code) { HotFixProject::Controller::showToastOfCode(code); };

    account.showLoggedOut = [](std::function<void()> shown) {
        using HotFixProject::Controller::ForbidCtrl;
        UIManager::Instance().Open<ForbidCtrl>([shown = std::move(shown)](bool) {
            UIManager::Instance().OnMessage<ForbidCtrl>(ForbidCtrl::TextId, LoginPart::LoggedOutText);
            shown();
        });
    };

    GamePart::LINK = std::make_shared<MatchLink>();
    SessionLink::instance().room = [] { return MatchPart::ins().roomSes; };
    MatchPart::ins().Init();
}

void askForMatchInLobby(int players) {
    scene_main::onFirstEnter = [players] {
        MatchPart::ins().pCount = players;
        MatchPart::ins().MatchSegment();
    };
}
