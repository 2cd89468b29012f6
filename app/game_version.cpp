/*
 * Checks in two phases whether this client may go on: first the build number that the server
 * demands, then the resources. Both phases are states of one small machine, driven by check_status
 * and kept in _status. The outcome goes to the callback given to CheckUpdate, except after a
 * finished download, when the Entrance scene is loaded instead.
 */
#include "app/game_version.h"

#include <fmt/format.h>

#include <map>
#include <optional>

#include "app/scene_login.h"
#include "core/hub/frame_hub.h"
#include "core/resources/scene_mgr.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "core/tools/util_json.h"
#include "net/clients/config_manager.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

using nyFramework::ny_update;

namespace HotFixProject {
namespace {

// Keys under which delayed calls wait, so that a new check can cancel those of the one before.
constexpr const char *HardKey = "HardUpdate", *HotKey = "hot_update";

/// The build that the server asks for; none when the answer holds none that can be compared.
std::optional<std::uint64_t> requiredVersion(const std::string& config) {
    // The last argument turns exceptions off: broken text gives a discarded value, which is no
    // object and so ends in an empty result.
    const nlohmann::json json = nlohmann::json::parse(config, nullptr, false);
    if (!json.is_object() || !json.contains("version")) return {};
    return toNumber<std::uint64_t>(Util_Json::toText(json["version"]));
}

}  // namespace

void GameVersion::Clear() {
    ny_update::ClearLater(HardKey);
}

// Cancels what an earlier check left waiting and replaces its callback, then starts with the build
// number.
void GameVersion::CheckUpdate(Finish finish) {
    Clear();
    ny_update::ClearLater(HotKey);
    onFinish = std::move(finish);
    check_status("hard_update");
}

// States missing from the table, such as "hard_update start", are only recorded. The others act at
// once, often by calling this method again: "hard_update true" enters "hot_update", whose success
// ends in end(true).
void GameVersion::check_status(const std::string& s) {
    static const std::map<std::string, void (*)()> next{{"hard_update", HardUpdate},
                                                        {"hard_update true", [] { check_status("hot_update"); }},
                                                        {"hard_update fail", [] { end(false); }},
                                                        {"hot_update", HotUpdate},
                                                        {"hot_update true", [] { end(true); }},
                                                        {"hot_update fail", [] { end(false); }}};
    if (!s.empty()) _status = s;
    if (const auto step = next.find(_status); step != next.end()) step->second();
}

void GameVersion::end(bool success) {
    if (onFinish) onFinish(success);
}

void GameVersion::HardUpdate() {
    Loger::Debug("========== 版本更新配置 =========");
    check_status("hard_update start");
    ConfigManager::GetConfigRequest request;
    request.set_config_name("version");
    // Without a number to compare nobody is let through.
    const auto tellsVersion = [](const auto& reply) {
        return succeeded(reply, NoHead::IsFailure) && requiredVersion(reply->config_json());
    };
    // The question is repeated under HardKey until tellsVersion accepts a reply; Clear stops that.
    askUntil(GClientConfigManager::GetConfig, std::move(request), {HardKey, 2}, tellsVersion, [](const auto& reply) {
        // The dereference relies on tellsVersion having accepted this reply. An equal number is
        // enough: with G_VERSION at 10, a demand of 10 passes and 11 fails.
        const bool upToDate = *requiredVersion(reply->config_json()) <= static_cast<std::uint64_t>(G_VERSION);
        check_status(upToDate ? "hard_update true" : "hard_update fail");
    });
}

void GameVersion::HotUpdate() {
    check_status("hot_update start");
    ::Manager::VersionManager::Instance().CheckGameVersion(G_VERSION, updated);
}

// The shape of the argument is the message: null means nothing to load, an empty list failure, one
// entry completion, two entries the loaded and the whole amount. Other lengths are ignored.
void GameVersion::updated(const ::Manager::VersionManager::Progress* progress) {
    if (!progress) {
        Loger::Debug("============ 不需要更新 =================");
        check_status("hot_update true");
    } else if (progress->empty()) {
        check_status("hot_update fail");
    } else if (progress->size() == 1) {
        Loger::Debug("============= 热更完成 ===============");
        // Should completion be told twice, only one reload stays waiting. The callback is not
        // called on this path.
        ny_update::ClearLater(HotKey);
        // With the new resources everything begins anew.
        ny_update::doLater(
            HotKey, [] { sceneLoader::LoadScene("Entrance", {}); }, 1);
    } else if (progress->size() == 2) {
        const float loaded = progress->at(0), all = progress->at(1);
        Loger::Debug(fmt::format("更新： {}/{}", loaded, all));
        scene_login::HotUpdate(loaded, all);
    }
}

}  // namespace HotFixProject
