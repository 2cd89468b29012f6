/*
 * Passes emotes between players and makes up those of robots. A player's emote goes to the server,
 * and what others send comes in by push, through emoteOf, to the match's emote panel and the
 * social panel. CheckRobot learns who is a robot; from then on events of the match let the robots
 * react, mostly after a delay, through showRobot, which sends nothing. robot_list and the two
 * timer groups belong to one match, so Clear empties all three.
 */
#include "match/play/chat_part.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/tools/loger.h"
#include "engine/base/clock.h"
#include "match/play/hud_panels.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Controller::GameSocialCtrl;
using nyFramework::ny_update;

namespace {

enum Emote { None = 0, Laughing = 1, Hello = 2, Cool = 3, Crying = 4 };

/// Robots are no part of the match: their moods must not use up its chances.
bool chance(int percent) {
    return engine::visualRandomInt(0, 100) < percent;
}

/// New players are not to be overwhelmed.
bool reacts() {
    // For players who are not new the answer is yes; for a new one chance is drawn at each call,
    // so of several robots some may stay quiet.
    return !UserPart::isNovice() || chance(40);
}

Emote boast() {
    return chance(40) ? Laughing : Cool;
}

/// The emotes may show in a panel of their own as well.
void tellSocialPanel(int message, const engine::Data& data) {
    auto& panels = HotFixProject::Manager::UIManager::Instance();
    if (panels.GetCtrl<GameSocialCtrl>(false)) panels.OnMessage<GameSocialCtrl>(message, data);
}

}  // namespace

ChatPart& ChatPart::ins() {
    static ChatPart part;
    return part;
}

void ChatPart::Init() {
    PushRoutes::instance().onGame(GameCommon::MsInGameChatRsp, [this](auto, const auto& message, int code) {
        const auto chat = std::dynamic_pointer_cast<VexMatch3::InGameChatRsp>(message);
        // A failed push or one of another type is dropped here, before anything reads it.
        if (code != 0 || !chat) return;
        Loger::Debug("接收到表情！");
        ReceiveChatInfo(*chat);
    });
}

void ChatPart::Clear() {
    reactions_.clear();
    asking_.clear();
    robot_list.clear();
}

// --- players ---------------------------------------------------------------------------------------------------------

void ChatPart::SendExpressionInfo(int emote) {
    Loger::Debug("发送表情！！！");
    const auto request = std::make_shared<VexMatch3::InGameChatReq>();
    request->set_type(VexMatch3::IgctExpression);
    request->set_uid(UserPart::Uid);
    request->set_data(std::to_string(emote));
    HotFixProject::Manager::NetworkManager::SendGameMsg(GameCommon::MsInGameChatReq, request);
    // Earlier reactions keep waiting, unlike at a big move. Three seconds later each robot draws
    // for itself: about half the draws give none, the others a random emote.
    react(3, [](std::int64_t) { return chance(50) ? None : engine::visualRandomInt(1, 5); });
}

void ChatPart::ReceiveChatInfo(const VexMatch3::InGameChatRsp& message) {
    const std::optional<int> emote = emoteOf(message);
    if (!emote) return;
    show(message.uid(), *emote);
    tellSocialPanel(GameSocialCtrl::ShowChat, std::make_shared<VexMatch3::InGameChatRsp>(message));
}

std::optional<int> ChatPart::emoteOf(const VexMatch3::InGameChatRsp& message) {
    if (message.type() != VexMatch3::IgctExpression || message.uid() == UserPart::Uid) return std::nullopt;
    const std::string& data = message.data();
    int emote = 0;
    const auto [end, error] = std::from_chars(data.data(), data.data() + data.size(), emote);
    // The text must be a number from end to end: "3" gives 3, while "3a", " 3" and an empty text
    // give none.
    if (error != std::errc() || end != data.data() + data.size()) return std::nullopt;
    return emote;
}

void ChatPart::show(std::int64_t uid, int emote) const {
    // Only a weak pointer is held; when the panel is gone, lock gives null and the emote is
    // dropped.
    const auto panel = expressionPanel.lock();
    if (panel) panel->Play(uid, emote);
}

void ChatPart::showRobot(std::int64_t uid, int emote) const {
    if (emote == None) return;
    show(uid, emote);
    tellSocialPanel(GameSocialCtrl::ShowEmote, std::make_shared<expressiondata>(uid, emote));
}

// --- robots ----------------------------------------------------------------------------------------------------------

void ChatPart::CheckRobot() {
    constexpr float AskAgainSeconds = 2;
    robot_list.clear();
    asking_.clear();
    const auto rivals = [] {
        Userinfo::GetRobotsReq request;
        for (const VexMatch3::PlayerInfo& player : GamePart::player_list)
            if (player.usr_basic_info().uid() != UserPart::Uid) request.add_players(player.usr_basic_info().uid());
        return request;
    };
    // An empty player list ends the asking too: there is nobody left to ask about.
    const auto enough = [](const auto& reply) { return reply || GamePart::player_list.empty(); };
    askUntil(GClientUserinfo::GetRobots, rivals, {asking_, AskAgainSeconds}, enough, [this](const auto& reply) {
        if (reply) robot_list.assign(reply->robots().begin(), reply->robots().end());
    });
}

bool ChatPart::isRobot(std::int64_t uid) const {
    return std::ranges::count(robot_list, uid) > 0;
}

void ChatPart::react(float delay, Choose emote) {
    const auto all = [this, emote = std::move(emote)] {
        // robot_list is read when the timer fires, so an answer from the server that comes within
        // the delay still counts.
        for (const std::int64_t robot : robot_list) showRobot(robot, emote(robot));
    };
    ny_update::doLater(reactions_, all, delay);
}

void ChatPart::matchStarted() {
    reactions_.clear();
    react(8, [](std::int64_t) { return chance(40) ? Hello : None; });
}

void ChatPart::bigMove(std::int64_t mover) {
    // Only the latest big move is answered; a reaction still waiting, even a greeting, gives way
    // to it.
    reactions_.clear();
    react(2, [mover](std::int64_t robot) {
        // The player's move dismays them all; a robot's own one pleases him.
        if (mover != UserPart::Uid && mover != robot) return None;
        if (!reacts()) return None;
        return mover == robot ? boast() : Crying;
    });
}

void ChatPart::lastMove(std::int64_t mover) {
    const VexMatch3::PlayerInfo* own = GamePart::GetPlayerInfo(UserPart::Uid);
    const VexMatch3::PlayerInfo* robot = GamePart::GetPlayerInfo(mover);
    if (!own || !robot || !isRobot(mover) || !chance(40)) return;
    const int lead = robot->score() - own->score();
    // With 120 against 100 the lead is 20 and the robot boasts, with 80 it is -20 and he cries,
    // and a tie makes him laugh.
    showRobot(mover, lead > 0 ? boast() : lead < 0 ? Crying : Laughing);
}
