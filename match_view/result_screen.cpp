#include "match_view/result_screen.h"

#include "board/session/game_part.h"
#include "core/text_manage.h"
#include "engine/text.h"
#include "engine/world.h"
#include "ui/head_panel.h"
#include "ui/util_button.h"

namespace {

/// What tells of rewards and of following others, which come with the economy and the friends.
constexpr const char* notYet[] = {"basket", "reward", "segment", "btn_play", "stars"};
constexpr int OwnName = 125;

const VexMatch3::PlayerInfo* find(const VexMatch3::GameOverRsp& result, std::int64_t uid) {
    for (const VexMatch3::GameOverReward& entry : result.rank_reward())
        if (entry.player_info().usr_basic_info().uid() == uid) return &entry.player_info();
    return nullptr;
}

}  // namespace

void showResult(const VexMatch3::GameOverRsp& result, std::int64_t ownUid, std::function<void()> leave) {
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    engine::Node* screen = canvas ? canvas->find("game_end") : nullptr;
    if (!screen) return leave();
    TextManaage::SetPanelTextInfo(*screen);
    for (const char* part : notYet)
        if (engine::Node* node = screen->find(part)) node->setActive(false);

    const VexMatch3::PlayerInfo* own = find(result, ownUid);
    const bool won = own && own->won_status() == VexMatch3::WsWon;
    screen->at("win").setActive(won);
    screen->at("lose").setActive(!won);
    // Seats as in the match: the player himself first.
    int seat = 0;
    for (const VexMatch3::PlayerInfo& seated : GamePart::player_list) {
        engine::Node* place = screen->find("players/" + std::to_string(++seat));
        const VexMatch3::PlayerInfo* player = find(result, seated.usr_basic_info().uid());
        if (!place || !player) continue;
        const bool self = player == own;
        place->at("tx_Name").need<engine::Text>().setText(self ? TextManaage::GetTextInfo(OwnName)
                                                               : player->usr_basic_info().nick_name());
        place->at("score/tx_score").need<engine::Text>().setText(std::to_string(player->score()));
        HeadPanel(place->at("Head")).LoadInterface(&player->usr_basic_info());
        place->at("btn_attention").setActive(false);
    }
    engine::Node& ok = screen->at("btn_ok");
    ok.setLocalPosition({0, ok.localPosition().y});
    Util_Button::Register(ok.need<engine::Button>(), std::move(leave));
    screen->setActive(true);
}
