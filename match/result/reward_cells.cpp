/*
 * Turns a match's reward into a row of cells: the coins, experience and wool that were gained, and
 * a prop that was spent. itemsOf gathers the counts into a map, showRewards clones one cell for
 * each entry, and fill sets its number, colour and picture. The cells stay under the screen's
 * "reward" node, each named by its item number. showStreak finds them there by that name, so it
 * has to run after showRewards, which also hides the badge in each new cell.
 */
#include "match/result/reward_cells.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <string>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/config_rows.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "ui/look/sprite_manager.h"

namespace {

constexpr int Wool = 6_item;
constexpr std::uint32_t Gained = 0xFFFFFF, Spent = 0xFF3B55;

/// How many of each item, in the order of their numbers.
using Items = std::map<int, std::int64_t>;

// An item that the table does not know counts as no prop and gets the plain icon.
bool isProp(int id) {
    const auto item = DataManager::GetConfig<Config::data_00_All>(id);
    return item && item->Type == "prop";
}

// Several rewards of one type add up in one entry: 50 and 30 coins make 80. One that is listed
// with a count of 0 keeps its entry, and so its cell.
Items itemsOf(const VexMatch3::GameOverReward& own, bool won) {
    Items items;
    for (const Common::RewardItem& reward : own.reward_list())
        if (reward.type() == Common::KCoin || reward.type() == Common::KExp || reward.type() == Common::KWool)
            items[reward.type()] += reward.count();
    // Who loses has spent his prop, unless it costs nothing or he has played among friends.
    const int prop = own.player_info().props().props_kind();
    const auto row = DataManager::GetConfig<Config::data_01_Prop>(prop, false);
    if (!won && row && row->free != 1 && MatchPart::ins().gamePlayType != Common::GptInvitation) items[prop] = -1;
    return items;
}

/// Who has won all the wool of a day sees when there is more.
void countDownToTomorrow(engine::Node& cell) {
    const engine::Ref<engine::Node> clock = cell.at("tx_segment").clone();
    clock->setName("time");
    clock->setParent(&cell);
    clock->setLocalPosition({0, -50});
    clock->need<engine::Text>().setColor(engine::Color::hex(Spent));
    nyFramework::ny_update::doInterval(
        *clock,
        [clock](int) {
            // The rest of the day splits into hours, minutes and seconds: 3725 gives 1, 62 % 60 =
            // 2 and 5, shown as 01:02:05.
            const std::int64_t left = TimerPart::NextSeconds() - 1;
            clock->need<engine::Text>().setText(
                fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60));
        },
        1);
    // The interval has to end with its clock, or it would go on setting the text of a node that is
    // gone.
    clock->onDestroy([key = engine::Key(*clock)] { nyFramework::ny_update::RemoveInterval(key); });
}

void fill(engine::Node& cell, int id, std::int64_t count) {
    engine::Text& number = cell.at("tx_segment").need<engine::Text>();
    const std::string text = std::to_string(count);
    // Their outlines would make one shape of a minus and its number.
    number.setText(count < 0 ? fmt::format("- {}", text.substr(1)) : text);
    number.setColor(engine::Color::hex(count < 0 ? Spent : Gained));
    const bool prop = isProp(id);
    cell.at("img_icon").setActive(!prop);
    for (const char* part : {"prop", "propbg"}) cell.at(part).setActive(prop);
    cell.at("winning").setActive(false);
    if (id == Wool && count == 0) countDownToTomorrow(cell);
    if (!prop) return SpriteManager::GetAll(id, cell.at("img_icon").need<engine::Image>());
    SpriteManager::GetProp(id, cell.at("prop").need<engine::Image>());
    SpriteManager::GetPropBg(id, cell.at("propbg").need<engine::Image>());
}

}  // namespace

void showRewards(engine::Node& screen, const VexMatch3::GameOverReward& own, bool won) {
    constexpr float Step = 220;
    engine::Node& list = screen.at("reward");
    while (!list.children().empty()) list.children().back()->destroy();
    const Items items = itemsOf(own, won);
    // Centres the row on 0: three cells start at -(3 - 1) / 2 * 220 = -220 and stand at -220, 0
    // and 220. Without items the value goes unused.
    float x = -static_cast<float>(items.size() - 1) / 2 * Step;
    for (const auto& [id, count] : items) {
        const engine::Ref<engine::Node> cell = screen.at("segment").clone();
        cell->setName(std::to_string(id));
        cell->setParent(&list);
        cell->setLocalPosition({x, 0});
        cell->setActive(true);
        fill(*cell, id, count);
        x += Step;
    }
    screen.at("basket").setActive(!items.empty());
    // A lost match may only have cost something.
    screen.at("basket/label").setActive(std::ranges::any_of(items, [](const auto& item) { return item.second > 0; }));
}

void showStreak(engine::Node& screen) {
    constexpr int LongStreak = 3;
    const bool ranked = MatchPart::ins().gamePlayType == Common::GptIntegral;
    // More than three, so the badge appears from the fourth win in a row, and only in ranked
    // matches.
    const bool badge = ranked && UserPart::userinfo->extend_info().game_status().current_win_streak() > LongStreak;
    for (const auto& cell : screen.at("reward").children())
        cell->at("winning").setActive(badge && cell->name() != std::to_string(Wool));
}
