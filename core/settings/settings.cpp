#include "core/settings/settings.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>
#include <utility>

namespace {

std::optional<Settings::TestBuild> readTestBuild(const nlohmann::json& json) {
    if (!json.contains("testBuild")) return {};
    const nlohmann::json& test = json.at("testBuild");
    // Called as the testers call them; the choice is kept by these names.
    constexpr std::pair<const char*, const char*> names[] = {{"main", "正式服"}, {"test", "测试服"}, {"dev", "开发服"}};
    Settings::TestBuild build{.servers = {}, .tapCode = test.at("tapCode")};
    for (const auto& [key, name] : names)
        build.servers.push_back({name, test.at(key).at("gateway"), test.at(key).at("tables")});
    return build;
}

}  // namespace

Settings Settings::read(const std::string& path) try {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("cannot be read");
    const nlohmann::json json = nlohmann::json::parse(file);
    const auto port = [&](const char* key) {
        const int number = json.at(key).get<int>();
        if (number < 1 || number > 65535) throw std::runtime_error(std::string(key) + " is no port");
        return number;
    };
    Settings settings{.startGateway = json.at("startGateway"),
                      .testGateway = json.at("testGateway"),
                      .startGatewayPort = port("startGatewayPort"),
                      .tlsGatewayPort = port("tlsGatewayPort"),
                      .gameServerPort = port("gameServerPort"),
                      .fileHost = json.value("fileHost", Settings().fileHost),
                      .httpPort = port("httpPort"),
                      .packageId = json.at("packageId"),
                      .storePage = json.at("storePage"),
                      .buildTagDigits = json.at("buildTagDigits"),
                      .paymentAppId = json.value("paymentAppId", ""),
                      .advertUnits = json.value("advertUnits", std::map<std::string, std::string>()),
                      .voicePort = json.contains("voicePort") ? port("voicePort") : 0,
                      .voiceAppId = json.value("voiceAppId", 0u),
                      .voiceAppSign = json.value("voiceAppSign", ""),
                      .avatarStorage = json.value("avatarStorage", ""),
                      .testBuild = readTestBuild(json)};
    const std::string& digits = settings.buildTagDigits;
    if (digits.size() != 20 || std::set(digits.begin(), digits.end()).size() != 20)
        throw std::runtime_error("buildTagDigits must be 20 different characters");
    return settings;
} catch (const std::exception& error) {
    throw std::runtime_error(path + ": " + error.what());
}
