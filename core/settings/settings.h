#pragma once

#include <cstdint>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

/// Where the client finds its servers, and what its build is called. The client and the local server read the same
/// file; tests put in a value of their own. Only this header, so that the server needs nothing else of the client.
struct Settings {
    /// Where start-up asks first: without a letter in it the channel is plain.
    std::string startGateway, testGateway;
    int startGatewayPort = 0;
    /// The lobby server from then on, over TLS.
    int tlsGatewayPort = 0;
    int gameServerPort = 0;
    /// Tables, icons and the review version.
    std::string fileHost = "127.0.0.1";
    int httpPort = 0;
    std::string packageId, storePage, buildTagDigits;
    /// What the payment service calls this game, and the advert network the places for its films: by kind of server.
    std::string paymentAppId;
    std::map<std::string, std::string> advertUnits;
    /// The voices' server; 0 leaves the game without voices. All clients name the same application there, which proves
    /// nothing about them.
    int voicePort = 0;
    std::uint32_t voiceAppId = 0;
    std::string voiceAppSign;
    /// In the addresses of players' pictures that our own storage keeps; may be absent.
    std::string avatarStorage;

    /// Absent in builds that are not for testers.
    struct TestBuild {
        struct Server {
            std::string name, gateway, tables;
        };
        /// Those that a tester can choose from.
        std::vector<Server> servers;
        /// The digits that open the chooser on the start screen.
        std::string tapCode;
    };
    std::optional<TestBuild> testBuild;

    std::string fileHostUrl() const { return "http://" + fileHost + ":" + std::to_string(httpPort) + "/"; }

    static Settings& current() {
        static Settings settings;
        return settings;
    }

    /// Throws with the file's name and what is wrong in it.
    static Settings read(const std::string& path) try {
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

  private:
    static std::optional<TestBuild> readTestBuild(const nlohmann::json& json) {
        if (!json.contains("testBuild")) return {};
        const nlohmann::json& test = json.at("testBuild");
        // Called as the testers call them; the choice is kept by these names.
        constexpr std::pair<const char*, const char*> names[] = {
            {"main", "正式服"}, {"test", "测试服"}, {"dev", "开发服"}};
        TestBuild build{.servers = {}, .tapCode = test.at("tapCode")};
        for (const auto& [key, name] : names)
            build.servers.push_back({name, test.at(key).at("gateway"), test.at(key).at("tables")});
        return build;
    }
};
