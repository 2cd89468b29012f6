#include "app/game_version.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <optional>

#include "core/frame_hub.h"
#include "core/loger.h"
#include "core/version_manager.h"
#include "net/clients/config_manager.h"
#include "net/reply_head.h"

namespace HotFixProject {
namespace {

/// The build that the server asks for; none when the answer holds none that can be compared.
std::optional<std::uint64_t> requiredVersion(const std::string& config) {
    const nlohmann::json json = nlohmann::json::parse(config, nullptr, false);
    if (!json.is_object() || !json.contains("version")) return {};
    const nlohmann::json& version = json["version"];
    const std::string text = version.is_string() ? version.get<std::string>() : version.dump();
    std::uint64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

void GameVersion::CheckUpdate(Finish finish) {
    nyFramework::ny_update::ClearLater("HardUpdate");
    nyFramework::ny_update::ClearLater("hot_update");
    onFinish = std::move(finish);
    HardUpdate();
}

void GameVersion::HardUpdate() {
    Loger::Debug("========== 版本更新配置 =========");
    ConfigManager::GetConfigRequest request;
    request.set_config_name("version");
    GClientConfigManager::GetConfig(request, [](const std::shared_ptr<ConfigManager::GetConfigResponse>& reply) {
        const bool answered = succeeded(reply, NoHead::IsFailure);
        const std::optional<std::uint64_t> required = answered ? requiredVersion(reply->config_json()) : std::nullopt;
        // Without a number to compare nobody is let through; the server may be asked again.
        if (!required) return nyFramework::ny_update::doLater("HardUpdate", HardUpdate, 2);
        if (*required <= static_cast<std::uint64_t>(G_VERSION)) return HotUpdate();
        if (onFinish) onFinish(false);
    });
}

/// Contents come with the build: the manager of the bundles has nothing to fetch and says so at once.
void GameVersion::HotUpdate() {
    ::Manager::VersionManager::Instance().CheckGameVersion(G_VERSION, [] {
        Loger::Debug("============ 不需要更新 =================");
        if (onFinish) onFinish(true);
    });
}

}  // namespace HotFixProject
