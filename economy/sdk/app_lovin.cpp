/*
 * Passes messages between the phone's advert player and the game. Init routes each incoming notice
 * through the table of notices; loading and showing change is_ready, and setReady tells the
 * listeners. ShowAD remembers the row in last_adsId, and onUserRewarded later uses it to find the
 * gift and open the reward window.
 */
#include "economy/sdk/app_lovin.h"

#include <map>
#include <nlohmann/json.hpp>
#include <utility>

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/native_bridge.h"
#include "core/settings/settings.h"
#include "core/startup/game_manager.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/number_parser.h"
#include "core/tools/ordered_map.h"
#include "economy/rewards/goods_ctrl.h"

using nyFramework::nyNative;

namespace {

bool is_ready = false;
/// The row of the film that was asked for last; 0 when its gift has been given.
int last_adsId = 0;

// Made on first use, so a listener can register however early its own static is built.
OrderedMap<std::string, SDK::AppLovin::Listener>& on_ready_listeners() {
    static OrderedMap<std::string, SDK::AppLovin::Listener> listeners;
    return listeners;
}

void setReady(bool ready) {
    is_ready = ready;
    for (const auto& [key, listener] : on_ready_listeners())
        guarded("advert listener", key, [&, &hear = listener] { hear(ready); });
}

/// The server has booked the same already.
void onUserRewarded() {
    constexpr int FilmWool = 12007_define;
    // The row is set to 0 as it is read, so a repeated notice does not find the same film's gift
    // again.
    const auto film = DataManager::GetConfig<Config::data_16_AdsReward>(std::exchange(last_adsId, 0));
    if (!film) return;
    RewardList rewards;
    const auto add = [&](int id, int count) {
        Common::RewardItem& item = *rewards.Add();
        item.set_id(id);
        item.set_count(count);
    };
    // A pair such as {5, 20} becomes 20 of item 5; entries of another length are skipped.
    for (const auto& reward : film->Rewards)
        if (reward.size() == 2) add(reward[0], reward[1]);
    if (const auto wool = DataManager::GetConfig<Config::data_00_define>(FilmWool))
        add(6_item, nyFramework::ny_Parser::toInt(wool->Value));
    HotFixProject::Controller::showRewards(std::move(rewards));
}

struct Notice {
    /// As the log calls it.
    const char* name;
    // Notices without an action of their own get this empty one and are only logged.
    void (*act)() = [] {};
};

// After a film is displayed, only onadloaded makes the buttons ready again; hiding it or a failed
// load leaves the flag as it is.
const std::map<std::string, Notice> notices{
    {"onadloaded", {"onadloaded", [] { setReady(true); }}},
    {"onaddisplayed", {"onaddisplayed", [] { setReady(false); }}},
    {"onaddisplayfailed", {"onaddisplayfailed", [] { setReady(false); }}},
    {"onuserrewarded", {"onUserRewarded", onUserRewarded}},
    {"onadhidden", {"onAdHidden"}},
    {"onadclicked", {"onadclicked"}},
    {"onadloadfailed", {"onadloadfailed"}},
    {"onrewardedvideostarted", {"onRewardedVideoStarted"}},
    {"onrewardedvideocompleted", {"onRewardedVideoCompleted"}},
};

}  // namespace

namespace SDK {

void AppLovin::Init() {
    nyNative::AddListener("applovin", [](const nlohmann::json& message) {
        const auto notice = notices.find(message.at("method").get<std::string>());
        if (notice == notices.end()) return;
        Loger::Debug(std::string("======= applovin ") + notice->second.name + " =======");
        notice->second.act();
    });
}

void AppLovin::InitSdk() {
    nyNative::SendToNative("applovin", "init", {{"uid", std::to_string(UserPart::Uid)}, {"unitid", Unit()}});
}

std::string AppLovin::Unit() {
    const auto& units = Settings::current().advertUnits;
    const auto unit = units.find(Manager::GameManager::CurServer());
    return unit == units.end() ? "" : unit->second;
}

bool AppLovin::IsReady() {
    return is_ready;
}

void AppLovin::ADListener(const std::string& key, Listener listener) {
    on_ready_listeners()[key] = std::move(listener);
}

void AppLovin::ShowAD(int id) {
    if (!is_ready) return;
    // Set before the message goes out, because the reward notice is handled without its content
    // and this is then the only record of the row.
    last_adsId = id;
    const std::string row = std::to_string(id);
    nyNative::SendToNative("applovin", "showad", {{"placement", row}, {"custom", row}});
    // The phone tells a moment later that it plays: no second one may be asked for until then.
    setReady(false);
}

}  // namespace SDK
