/*
 * Takes the player from the search for opponents into the match's scene and out again.
 * StartWithProp settles the prop and sends the search; the result comes later as a notice to
 * match_result, which fills the panel and, with all seats taken, loads the scene after a short
 * look at the players. UpdateRome skips the search and opens a session that is there already.
 * roomSes is the current match and null without one; starts_ numbers the searches, so that late
 * answers can be told from the present one. Init has to run first, or no notice arrives here.
 */
#include "match/search/match_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "board/session/game_part.h"
#include "board/session/game_test.h"
#include "core/hub/frame_hub.h"
#include "core/resources/scene_mgr.h"
#include "core/startup/app_link.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "economy/owned/prop_part.h"
#include "economy/owned/read_again.h"
#include "match/guide/guide_part.h"
#include "match/search/matching_ctrl.h"
#include "net/rpc/reply_head.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "progress/segment_part.h"
#include "progress/unlock_part.h"
#include "protocol/common/common_rsp.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "ui/panels/ui_manager.h"
#include "voice/sdk_zego.h"

using HotFixProject::Manager::NetworkManager;
using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;

namespace {

// One key for the pending scene load, so that a new result replaces it and openMatch or leave can
// call it off.
constexpr const char* LoadKey = "loadmatch";

/// What differs between a match of two and one of four.
struct Size {
    int seats;
    Common::GameRoomMode mode;
    const char *scene, *panel;
    /// The found players are looked at for so long.
    float secondsBefore;
};
constexpr Size sizes[] = {{2, Common::GrmTwoPlayers, "scene_game", "Match2Ctrl", 1.7f},
                          {4, Common::GrmFourPlayers, "scene_game4", "Match4Ctrl", .7f}};

const Size& sizeOf(int seats) {
    return sizes[seats == 2 ? 0 : 1];
}

/// A match of four is one whatever it is played for.
void report(Common::GamePlayType type, int seats) {
    using namespace SDK;
    if (seats == 4) return AppsFlyer::MatchGame(AppsFlyer::FourPlayers);
    if (type == Common::GptInvitation) return AppsFlyer::PlayWithFriendStart();
    AppsFlyer::MatchGame(type == Common::GptCoin ? AppsFlyer::ForCoins : AppsFlyer::TwoPlayers);
}

/// A search has ended without a match: what has waited for the lobby meanwhile shows now.
void backInLobby() {
    MatchPart::closePanels();
    SegmentPart::ins().ManagePopPanelOpen();
    UnLockPart::ins().PlayLockAnimation();
}

/// Who is led through the game is led to his match again.
void cancelled() {
    Loger::Debug("============= 取消匹配 ===============");
    backInLobby();
    GuidePart::Init();
}

}  // namespace

MatchPart& MatchPart::ins() {
    static MatchPart part;
    return part;
}

// Closes both, since pCount may have changed after the panel was opened and no longer tells which
// one shows.
void MatchPart::closePanels() {
    for (const Size& size : sizes) UIManager::Instance().Close(size.panel);
}

void MatchPart::preLoadPanel() const {
    UIManager::Instance().PreLoad(sizeOf(pCount).panel);
}

void MatchPart::Init() {
    PushRoutes& routes = PushRoutes::instance();
    routes.onNotice(Proto::SysNotify::GameNty, Proto::SysClassifyGameNty::GncMatchResultNty,
                    [this](const PushRoutes::Notice& notice) {
                        if (const auto result = decode<GameMatchCommon::GameMatchResult>(notice.content()))
                            notify_mathc_result(*result);
                    });
    using namespace GameCommon;
    for (const Match3SEL cmd : {MsBlockMoveRsp, MsUsePropsRsp, MsUseSkillRsp, MsCheckDeadlockRsp, MsGameStartBrd,
                                MsRoundStartBrd, MsTurnPlayBrd, MsGameOverBrd})
        routes.onGame(cmd, GamePart::GameSrvMessage);
    routes.onGame(MsTestSpecialRsp, [](Match3SEL, const GamePart::Message& message, int) {
        if (const auto reply = std::dynamic_pointer_cast<const VexMatch3::TestSoecialRsp>(message))
            Game::game_test::set_specila_rsp(*reply);
    });
}

// --- looking for one -------------------------------------------------------------------------------------------------

void MatchPart::StartWithProp(int prop) {
    propsKind = prop;
    UIManager::Instance().Open(sizeOf(pCount).panel);
    // Each start has its own number. If the first is 1 and gets cancelled, startUnderWay_ is 0,
    // and a second press makes it 2; the late answer for 1 matches neither and does nothing.
    PropPart::ins().SetGameProp(prop, [this, start = startUnderWay_ = ++starts_](bool accepted) {
        // The player has thought better of it.
        if (start != startUnderWay_) return;
        // Cleared before the search is sent, so that CancelMatch from then on asks the server
        // instead of ending it here alone.
        startUnderWay_ = 0;
        if (!accepted) return backInLobby();
        gamePlayType == Common::GptCoin ? MatchCoin() : MatchSegment();
    });
}

void MatchPart::MatchSegment() {
    send_match(Common::GptIntegral, UserPart::EXP(), pCount);
}

void MatchPart::MatchCoin() {
    if (pCount != 2 && pCount != 4) return;
    send_match(Common::GptCoin, coinCount, pCount);
}

void MatchPart::send_match(Common::GamePlayType type, std::int64_t gear, int count) {
    // A new number for this search, so that an endSearch meant for an earlier one does nothing.
    ++starts_;
    UIManager::Instance().Open(sizeOf(pCount).panel);
    const auto request = std::make_shared<GameMatchCommon::GameMatchReq>();
    request->set_gear(static_cast<int>(gear));
    request->set_game_play_type(type);
    if (count == 2 || count == 4) request->set_game_room_mode(sizeOf(count).mode);
    using Reply = GameMatchCommon::GameMatchRsp;
    NetworkManager::SendMessage<Reply>(Common::KRoomMatchReq, request, [](const std::shared_ptr<Reply>& reply) {
        if (!reply || reply->rsp_head().code() == 0) return;
        toastFailure(reply);
        backInLobby();
    });
}

void MatchPart::CancelMatch() {
    // While the prop is still being settled this start has sent no search, so there is nothing to
    // tell the server.
    if (std::exchange(startUnderWay_, 0)) return cancelled();
    using Reply = GameMatchCommon::GameUnmatchRsp;
    NetworkManager::SendMessage<Reply>(Common::KRoomUnmatchReq, std::make_shared<GameMatchCommon::GameUnMatchReq>(),
                                       [this, room = roomId()](const std::shared_ptr<Reply>& reply) {
                                           // If a match was found before the answer came, roomId()
                                           // has changed, and the cancelling must not throw the
                                           // player out of it.
                                           if (!reply || room != roomId()) return;
                                           const int code = codeOf(*reply, NoHead::IsFailure);
                                           if (code == CommonRsp::Success || code == CommonRsp::CommonErrorNotInRoom)
                                               cancelled();
                                       });
}

void MatchPart::endSearch(int number) {
    const auto shows = [](const Size& size) { return UIManager::Instance().CheckOpen(size.panel); };
    // number is the value that starts_ had for that search: 3 does nothing once starts_ is 4.
    // Without an open panel the search is over already.
    if (number != starts_ || std::ranges::none_of(sizes, shows)) return;
    closePanels();
    // The server may have gone on with it.
    CancelMatch();
}

// --- found -----------------------------------------------------------------------------------------------------------

void MatchPart::adopt(const RoomCommon::RoomSession& session) {
    roomSes = std::make_shared<RoomCommon::RoomSession>(session);
    // Whatever button has been pressed last: bets, rewards and badges go by the match that there is.
    if (session.game_play_type() != Common::GptUnknown) gamePlayType = session.game_play_type();
    pCount = session.game_room_mode() == Common::GrmTwoPlayers ? 2 : 4;
    scencename = sizeOf(pCount).scene;
}

void MatchPart::match_result(const GameMatchCommon::GameMatchResult& result) {
    Loger::Debug(AUtils::PrintInfo(result));
    // The notice has waited for a player who is in that match already.
    if (roomSes && roomSes == opened_.lock() && roomId() == result.room_session().room_id()) return;
    isMatched = result.matched() && result.has_room_session();
    // A search that goes on is nothing to which the start's end could lead.
    if (AppLink::instance().starting && !isMatched) return;
    // When a search for two gets a session that names neither mode, adopt makes pCount 4, this
    // value brings back 2, and the scene is chosen once more from that.
    const int seatsBefore = pCount;
    if (result.has_room_session()) adopt(result.room_session());
    const Common::GameRoomMode mode = result.room_session().game_room_mode();
    if (mode != Common::GrmTwoPlayers && mode != Common::GrmFourPlayers) pCount = seatsBefore;
    Players = result.players();

    const Size& size = sizeOf(pCount);
    scencename = size.scene;
    // While seats are still empty no load is planned, and the panel only shows who has been found
    // so far.
    if (Players.size() >= size.seats) {
        report(gamePlayType, size.seats);
        nyFramework::ny_update::ClearLater(LoadKey);
        nyFramework::ny_update::doLater(
            LoadKey, [this] { LoadScence(); }, size.secondsBefore);
    }
    // Above the login scene it would die with that.
    if (!UIManager::InitStatus) return;
    UIManager::Instance().Open(size.panel);
    UIManager::Instance().OnMessage(size.panel, HotFixProject::Controller::MatchingCtrl::ShowPlayers);
}

// The pointers lead into Players and are valid only until the next result replaces it.
std::vector<const Common::UserBasicInfo*> MatchPart::seatedPlayers() const {
    std::vector<const Common::UserBasicInfo*> found;
    for (const GameMatchCommon::GamePlayer& player : Players) found.push_back(&player.user());
    seatOwnFirst(found);
    return found;
}

void MatchPart::seatOwnFirst(std::vector<const Common::UserBasicInfo*>& players) {
    const auto own = std::ranges::find(players, UserPart::Uid, &Common::UserBasicInfo::uid);
    // Keeps the order round the table: A, B, own, D becomes own, D, A, B. If the player is not
    // among them, nothing moves.
    if (own != players.end()) std::ranges::rotate(players, own);
}

void MatchPart::LoadScence() {
    // Asked only now because the wait may have changed things: leave drops roomSes, and a later
    // result can clear isMatched.
    if (!isMatched || !roomSes || AppLink::instance().starting) return;
    isMatch = true;
    openMatch();
}

void MatchPart::openMatch() {
    // UpdateRome can come here while a load is still waiting, which would open the scene a second
    // time.
    nyFramework::ny_update::ClearLater(LoadKey);
    // The match that was found counts, whatever button has been pressed since.
    pCount = scencename == sizeOf(4).scene ? 4 : 2;
    // Marks this session as opened, so that match_result can pass over a late notice of the same
    // room.
    opened_ = roomSes;
    // seats is captured, since a button may change pCount while the scene loads.
    SceneMgr::LoadScene(scencename, [this, seats = pCount](bool) {
        // It may have ended before its scene was there.
        roomSes ? sceneLoaded(seats) : AppLink::instance().openLobby(false);
    });
}

// --- coming back -----------------------------------------------------------------------------------------------------

void MatchPart::UpdateRome(const RoomCommon::RoomSession* session) {
    if (session) {
        adopt(*session);
        isMatch = false;
        isMatched = true;
        openMatch();
    } else if (roomSes) {
        // No session now, but one still held here: that match is over, so the lobby opens. With
        // neither there is nothing to do.
        AppLink::instance().openLobby(false);
    }
}

void MatchPart::leave() {
    nyFramework::ny_update::ClearLater(LoadKey);
    SDK::sdk_Zego::LogoutRoom("game");
    GuidePart::game_init = false;
    GamePart::ClearGame();
    GamePart::isOver = false;
    // Nobody has told how it ended: it may have brought something, or cost a prop.
    if (std::exchange(roomSes, nullptr)) readOwnedAgain();
}

void MatchPart::CheckLeaveGame() {
    // Reads roomSes, so it has to be called before leave, which drops it and would make any match
    // look like none.
    LeaveGame = !roomSes ? "unkonw" : roomSes->game_room_mode() == Common::GrmFourPlayers ? "2v2" : "true";
}
