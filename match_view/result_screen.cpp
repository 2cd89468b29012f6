/*
 * Fills in the end screen that already stands in the scene and then shows it. The players are
 * first turned so that the viewer comes first, and the rest builds on that order: the front entry
 * decides between win and lose, the place number follows from the index, and the team score finds
 * the partner two seats on. The button that closes the screen runs the caller's callback.
 */
#include "match_view/result_screen.h"

#include <algorithm>
#include <vector>

#include "core/string_part.h"
#include "core/text_manage.h"
#include "engine/text.h"
#include "engine/world.h"
#include "ui/head_panel.h"
#include "ui/player_name.h"
#include "ui/util_button.h"

namespace {

/// What tells of rewards and of following others, which come with the economy and the friends.
constexpr const char* notYet[] = {"basket", "reward", "segment", "btn_play", "stars"};

/// Everybody sees himself first; partners sit opposite each other in the circle.
std::vector<VexMatch3::PlayerInfo> seated(const VexMatch3::GameOverRsp& result, std::int64_t ownUid) {
    std::vector<VexMatch3::PlayerInfo> players;
    for (const VexMatch3::GameOverReward& entry : result.rank_reward()) players.push_back(entry.player_info());
    const auto own = std::find_if(players.begin(), players.end(),
                                  [&](const auto& player) { return player.usr_basic_info().uid() == ownUid; });
    // Rotating, unlike swapping, keeps the circle: A B C D seen by C becomes C D A B, and C's
    // partner A is still two on. Without the viewer among them the order stays as sent.
    if (own != players.end()) std::rotate(players.begin(), own, players.end());
    return players;
}

/// Partners share their points.
std::int64_t teamScore(const std::vector<VexMatch3::PlayerInfo>& players, std::size_t seat) {
    const std::int64_t own = players[seat].score();
    // Seat 3 adds seat (3 + 2) % 4 = 1; with any number of players but four, each counts alone.
    return players.size() == 4 ? own + players[(seat + 2) % 4].score() : own;
}

}  // namespace

void showResult(const VexMatch3::GameOverRsp& result, std::int64_t ownUid, std::function<void()> leave) {
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    engine::Node* screen = canvas ? canvas->find("game_end") : nullptr;
    // Without a screen there is no button to leave by, so the callback runs at once.
    if (!screen) return leave();
    for (const char* part : notYet)
        if (engine::Node* node = screen->find(part)) node->setActive(false);
    // Whatever the player was about, it is over.
    for (const char* dialog : {"SettingsPanel", "ConfirmPanel"}) canvas->at(dialog).setActive(false);

    const std::vector<VexMatch3::PlayerInfo> players = seated(result, ownUid);
    // Somebody who did not play is not at the front, so he gets the lose picture whatever the
    // others did.
    const bool tookPart = !players.empty() && players.front().usr_basic_info().uid() == ownUid;
    const bool won = tookPart && players.front().won_status() != VexMatch3::WsLose;
    screen->at("win").setActive(won);
    screen->at("lose").setActive(!won);
    for (std::size_t seat = 0; seat < players.size(); ++seat) {
        engine::Node* place = screen->find("players/" + std::to_string(seat + 1));
        if (!place) continue;
        const Common::UserBasicInfo& card = players[seat].usr_basic_info();
        showPlayerName(place->at("tx_Name").need<engine::Text>(), card.uid() == ownUid,
                       StringPart::ins().EditText(card.nick_name()));
        place->at("score/tx_score").need<engine::Text>().setText(std::to_string(teamScore(players, seat)));
        HeadPanel(place->at("Head")).LoadInterface(&card);
        place->at("btn_attention").setActive(false);
    }
    engine::Node& ok = screen->at("btn_ok");
    ok.setLocalPosition({0, ok.localPosition().y});
    Util_Button::Register(ok.need<engine::Button>(), std::move(leave));
    screen->setActive(true);
}
