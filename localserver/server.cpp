/*
 * Builds the servers around one `World`, joins them by callbacks and drives them in turns. Each
 * turn polls the game server, ticks the world inside one transaction and then ticks the lobby. A
 * thread of its own repeats this until the destructor stops it; in stepped mode, turns happen only
 * when `step` is called. The world's mutex guards the state that ticks share with calls from
 * outside. Ports are read back from each server once it is open, so `settings_` ends up with the
 * real ones.
 */
#include "localserver/server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "localserver/base/certificate.h"
#include "localserver/base/file_host.h"
#include "localserver/game/game_server.h"
#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "localserver/game/matchmaking.h"
#include "localserver/game/robot_rooms.h"
#include "localserver/lobby/lobby_server.h"
#include "localserver/players/invitation_codes.h"
#include "localserver/players/orders.h"
#include "localserver/players/robots.h"
#include "localserver/services/services.h"
#include "localserver/voice/admission.h"
#include "localserver/voice/relay.h"

namespace localserver {
namespace {

constexpr int longest_wait = 10;  // milliseconds until somebody looks at the clock again

/// Every client may go on: none is older than this.
constexpr std::int64_t oldest_build = 202206161821;

// Both values are JSON written out as strings. The ports are copied into the text, so this must
// run after the last of them is known.
std::map<std::string, std::string> configurationsFor(const Settings& settings) {
    const auto at = [](int port) { return nlohmann::json::array({{{"ip", "127.0.0.1"}, {"port", port}}}); };
    const nlohmann::json endpoint = {
        {"endpoint", at(settings.tlsGatewayPort)},
        {"tcpserver", at(settings.gameServerPort)},
        {"paysap", ""},
        {"withdrawal_switch", 0},
        {"file_host", settings.fileHostUrl()},
    };
    return {{"endpoint", endpoint.dump()}, {"version", nlohmann::json{{"version", oldest_build}}.dump()}};
}

}  // namespace

LocalServer::LocalServer(const ServerOptions& options) : settings_(options.settings) {
    std::filesystem::create_directories(options.data);
    const Certificate certificate = certificateIn(options.data);
    // First of all, because a second server finds its port taken and must not touch the database.
    files_ = std::make_unique<FileHost>(options.host, settings_.httpPort);
    // A port of 0 asked for any free one; from here on the settings name the one taken.
    settings_.httpPort = files_->port();
    world_ = std::make_unique<World>(options.data, options.host + "/Config", options.clock);
    makeRobots(*world_);

    game_ = std::make_unique<GameServer>(*world_, faults_, settings_.gameServerPort);
    settings_.gameServerPort = game_->port();
    voices_ = std::make_unique<VoiceRelay>(settings_.voicePort);
    settings_.voicePort = voices_->port();
    // Callbacks and pointers of the world have to be in place before the lobby exists, whose calls
    // may use them.
    connectWorld();
    const std::lock_guard lock(world_->mutex);  // calls wait until everything is ready
    lobby_ = std::make_unique<LobbyServer>(*world_, faults_, allRpcs(), certificate, settings_.startGatewayPort,
                                           settings_.tlsGatewayPort);
    settings_.startGatewayPort = lobby_->plainPort();
    settings_.tlsGatewayPort = lobby_->tlsPort();
    world_->configurations = configurationsFor(settings_);
    world_->file_host = settings_.fileHostUrl();
    // Runs after the constructor has returned, outside of any tick, and therefore takes the lock
    // itself.
    files_->invite([this](const std::string& code) {
        const std::lock_guard calls(world_->mutex);
        return inviterWith(*world_, code) != 0;
    });
    // Copies the number, because `options` may be gone by the time a match asks for it.
    if (options.prop != 0) matches_->chargedProp = [prop = options.prop](std::int64_t) { return prop; };
    matches_->testers = settings_.testBuild.has_value();
    // Started last, since a turn uses nearly every member. Its first tick still waits for the lock
    // held here until the constructor ends.
    if (!options.stepped) thread_ = std::thread([this] { run(); });
}

// The thread must end first, because its turns use the lobby and all the rest. In stepped mode
// there is none to join.
LocalServer::~LocalServer() {
    stopping_ = true;
    if (thread_.joinable()) thread_.join();
    // Members would otherwise go in reverse order, with the file host before the lobby. This way
    // the lobby ends while everything its calls could reach still exists.
    lobby_.reset();
}

// The world gets plain pointers to voices, matches and halls, while the `LocalServer` goes on
// owning them. Matchmaking holds on to the matches too, so they are made before it.
void LocalServer::connectWorld() {
    using Message = google::protobuf::Message;
    world_->push = [this](std::int64_t uid, Common::Cmd command, const Message& message) {
        game_->send(uid, command, message);
    };
    // Unlike `push`, an answer carries the `seq` of the request it belongs to.
    world_->reply = [this](std::int64_t uid, const Frame& request, Common::Cmd command, const Message& message) {
        game_->send(uid, command, message, request.seq);
    };
    world_->connected = [this](std::int64_t uid) { return game_->connected(uid); };
    matches_ = std::make_unique<Matches>(*world_);
    world_->matches = matches_.get();
    world_->voices = voices_.get();
    halls_ = std::make_unique<Halls>(*world_);
    world_->halls = halls_.get();
    openRobotRooms(*world_);
    matchmaking_ = std::make_unique<Matchmaking>(*world_, *matches_);
    game_->greeted = [this](std::int64_t uid) {
        matchmaking_->leave(uid);  // a client that comes back has closed its search
        world_->expectant.insert(uid);
    };
    // Halls are built without knowing the matchmaking; this callback is their way to take a player
    // out of its search.
    halls_->counting = [this](std::int64_t uid) { matchmaking_->leave(uid); };
    game_->request = [this](std::int64_t uid, const Frame& frame) {
        switch (frame.command) {
            case Common::KRoomMatchReq:
                return matchmaking_->ask(uid, frame);
            case Common::KRoomUnmatchReq:
                return matchmaking_->cancel(uid, frame);
            case Common::KRoomEnterReq:
                return matches_->enter(uid, frame);
            case Common::KRoomExitReq:
                return matches_->exit(uid, frame);
            case Common::KRoomSrvReq:
                return matches_->play(uid, frame);
            default:
                // The client gets no answer to such a command, only the log shows it.
                log("command " + std::to_string(frame.command) + " is not implemented");
        }
    };
}

// The try encloses the whole body, so on an error the transaction and the lock are gone before the
// handler logs. The steps after the failing one are skipped, the transaction is not kept, and the
// next turn tries again.
void LocalServer::tick() try {
    const std::lock_guard lock(world_->mutex);
    Database::Transaction transaction(world_->database);
    matchmaking_->tick();
    halls_->tick();
    matches_->tick();
    tellDeliveries(*world_);
    // Done under the lock, because `mayTalk` looks into the world.
    voices_->admit([this](const Voice::Login& login) { return mayTalk(*world_, login); });
    transaction.keep();
} catch (const std::exception& error) {
    log(std::string("a match failed: ") + error.what());
}

void LocalServer::run() {
    while (!stopping_) turn(longest_wait);
}

void LocalServer::turn(int wait) {
    // Waits without holding the world's lock, so that calls from elsewhere need not sit out the
    // wait.
    game_->poll(wait);
    tick();
    lobby_->tick();
}

void LocalServer::push(std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message) {
    const std::lock_guard lock(world_->mutex);
    game_->send(uid, command, message);
}

void LocalServer::dropConnection(std::int64_t uid) {
    const std::lock_guard lock(world_->mutex);
    game_->drop(uid);
}

// Tries a TCP connection to each of four local ports, and the first that refuses settles the
// answer as false. The voice port is not tried.
bool answers(const Settings& settings) {
    for (const int port :
         {settings.startGatewayPort, settings.tlsGatewayPort, settings.gameServerPort, settings.httpPort}) {
        const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        const bool connected = connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
        // Closed before the result is looked at, so that neither way out leaks the socket.
        close(socket);
        if (!connected) return false;
    }
    return true;
}

}  // namespace localserver
