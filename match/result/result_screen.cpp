/*
 * Fills and shows the result of a match on the game_end node of the running scene. showResult puts
 * the entries in seat order, fills a place for each player, takes the rewards when the player is
 * among them, and sets up the ways out. The order counts: seat must run before teamScore and
 * before entry 0 is read as the player's own, and takeRewards before showWaysOut, which compares
 * the balance with the bet.
 */
#include "match/result/result_screen.h"

#include <algorithm>

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/string_part.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/text.h"
#include "engine/scene/world.h"
#include "match/result/follow_offer.h"
#include "match/result/match_rewards.h"
#include "match/result/result_motion.h"
#include "match/result/reward_cells.h"
#include "match/search/match_part.h"
#include "progress/guide_progress.h"
#include "ui/look/head_panel.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/player_name.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace {

using Entries = google::protobuf::RepeatedPtrField<VexMatch3::GameOverReward>;

constexpr int WinSound = 4_sound, LoseSound = 5_sound;

std::int64_t uidOf(const VexMatch3::GameOverReward& entry) {
    return entry.player_info().usr_basic_info().uid();
}

/// The player comes first; of four, each one's partner sits two places on.
void seat(Entries& entries) {
    // In a list of four, 0 and 2 play together, as do 1 and 3. From A B C D the player D first
    // gets D B C A, then D C B A, which brings his partner B to the third place. If the player
    // isn't in the list, own equals its size.
    const auto own = std::ranges::find(entries, UserPart::Uid, uidOf) - entries.begin();
    const bool found = own < entries.size();
    if (found) entries.SwapElements(0, static_cast<int>(own));
    if (entries.size() != 4) return;
    if (!found) entries.SwapElements(2, 0);
    if (own % 2 == 1) entries.SwapElements(2, own == 1 ? 3 : 1);
}

/// Partners share their points.
int teamScore(const Entries& entries, int seat) {
    const int own = entries[seat].player_info().score();
    // For seat 3 the partner is (3 + 2) % 4 = 1, so both show the same sum. With any other number
    // of entries each shows his own score.
    return entries.size() == 4 ? keptSum(own, entries[(seat + 2) % 4].player_info().score()) : own;
}

void showPlayer(engine::Node& place, const Common::UserBasicInfo& card, int score) {
    showPlayerName(place.at("tx_Name").need<engine::Text>(), card.uid() == UserPart::Uid,
                   StringPart::ins().EditText(card.nick_name()));
    countUp(place.at("score/tx_score"), score);
    HeadPanel(place.at("Head")).LoadInterface(&card);
    offerToFollow(place.at("btn_attention"), card.uid());
}

void showStars(engine::Node& spine, const VexMatch3::GameOverReward& own) {
    const auto stars = std::ranges::find(own.reward_list(), Common::KStar, &Common::RewardItem::type);
    // A missing star reward counts as 0 and hides the spine. From 1 to 3 the number picks the
    // animation, so 2 plays "xing2".
    const int count = stars == own.reward_list().end() ? 0 : static_cast<int>(stars->count());
    spine.setActive(count >= 1 && count <= 3);
    if (spine.active()) ny_spineer(spine).Play("xing" + std::to_string(count));
}

/// Friends go back to their room together; who plays for coins must have them.
void showWaysOut(engine::Node& screen, const std::function<void(bool again)>& leave) {
    const MatchPart& match = MatchPart::ins();
    const bool friends = match.gamePlayType == Common::GptInvitation;
    // The bet matters only in a coin match: with 80 coins left and a bet of 100 the play button
    // counts as not affordable.
    const bool affordable = match.gamePlayType != Common::GptCoin || UserPart::Coin() >= match.coinCount;
    Loger::Debug("=====type:" + Common::GamePlayType_Name(match.gamePlayType) +
                 "=====coincount:" + std::to_string(match.coinCount));
    engine::Node &ok = screen.at("btn_ok"), &play = screen.at("btn_play");
    ok.setActive(!friends);
    if (friends) play.setLocalPosition({0, play.localPosition().y});
    Util_Button::ActiveButton(play.need<engine::Button>(), affordable);
    Util_Button::Register(ok.need<engine::Button>(), [leave] { leave(false); });
    Util_Button::Register(play.need<engine::Button>(), [leave] { leave(true); });
}

}  // namespace

void showResult(VexMatch3::GameOverRsp result, std::function<void(bool again)> leave) {
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    engine::Node* screen = canvas ? canvas->find("game_end") : nullptr;
    // He has left the match's scene already.
    if (!screen) return;
    // Whatever the player was about, it is over.
    for (const char* dialog : {"SettingsPanel", "ConfirmPanel"}) canvas->at(dialog).setActive(false);
    HotFixProject::Manager::UIManager::Instance().Close("UserInfoCtrl");

    Entries& entries = *result.mutable_rank_reward();
    seat(entries);
    for (int i = 0; i < entries.size(); ++i)
        if (engine::Node* place = screen->find("players/" + std::to_string(i + 1)))
            showPlayer(*place, entries[i].player_info().usr_basic_info(), teamScore(entries, i));

    // seat has put the player first if he is in the list at all. Whoever took no part sees neither
    // win nor lose, nor stars, basket or reward, and nothing is credited.
    const bool tookPart = !entries.empty() && uidOf(entries[0]) == UserPart::Uid;
    const VexMatch3::WonStatus status = tookPart ? entries[0].player_info().won_status() : VexMatch3::WsUnkonwn;
    // A draw is celebrated like a win, with the same picture and sound.
    const bool won = status == VexMatch3::WsWon || status == VexMatch3::WsDraw;
    screen->at("win").setActive(won);
    screen->at("lose").setActive(tookPart && !won);
    for (const char* part : {"stars", "basket", "reward"}) screen->at(part).setActive(tookPart);
    if (tookPart) {
        DataManager::PlaySound(won ? WinSound : LoseSound, -1);
        // No win or loss is reported while game_init is set.
        if (!GuideProgress::game_init) won ? SDK::AppsFlyer::GameWin() : SDK::AppsFlyer::GameLose();
        takeRewards(entries[0]);
        showStars(screen->at("stars/spine"), entries[0]);
        showRewards(*screen, entries[0], won);
    }
    showWaysOut(*screen, leave);
    startParty(*screen);
    screen->setActive(true);
    // A lost match has taken the prop along, a won one may have brought something.
    PropPart::ins().reload();
    PackagePart::ins().reload();
    // The server has granted it all: its balances take the place of those that were counted here.
    UserPart::RefreshUserInfo([screen = engine::Ref(screen)](bool known) {
        // The answer may fail, or come when the screen is already gone; then no streak is shown.
        if (known && screen) showStreak(*screen);
    });
}
