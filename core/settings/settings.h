#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// Where the client finds its servers, and what its build is called. The client and the local server read the same
/// file; tests put in a value of their own.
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
    static Settings read(const std::string& path);
};
