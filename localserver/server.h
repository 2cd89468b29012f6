#pragma once

#include <atomic>
#include <memory>
#include <thread>

#include "core/settings/settings.h"
#include "localserver/base/clock.h"
#include "localserver/base/faults.h"
#include "localserver/base/world.h"

namespace localserver {

class FileHost;
class GameServer;
class Halls;
class LobbyServer;
class Matches;
class Matchmaking;
class VoiceRelay;

struct ServerOptions {
    std::string data;  // the folder of the database and the certificate; made when it is missing
    std::string host;  // the folder that the file host hands out
    /// Ports of 0 take any free one.
    Settings settings;
    Clock clock = machineTime;
    /// The kind of the board prop that everybody has in his matches, charged; 0 leaves each his own.
    int prop = 0;
    /// Nothing happens in the game but in `step`, so that a test's clients and the server share one stepped time.
    bool stepped = false;
};

/// All servers of the game on this machine, from the constructor to the destructor.
class LocalServer {
  public:
    explicit LocalServer(const ServerOptions& options);
    ~LocalServer();

    /// With the ports that clients find it on.
    const Settings& settings() const { return settings_; }

    /// For tests.
    Faults& faults() { return faults_; }
    void push(std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message);
    void dropConnection(std::int64_t uid);
    World& world() { return *world_; }
    /// Reads all that has arrived, and lets the time pass that the clock shows.
    void step() { turn(0); }

  private:
    void connectWorld();
    void tick();
    void run();
    void turn(int wait);

    Settings settings_;
    Faults faults_;
    std::unique_ptr<World> world_;
    std::unique_ptr<GameServer> game_;
    std::unique_ptr<VoiceRelay> voices_;
    std::unique_ptr<Matches> matches_;
    std::unique_ptr<Matchmaking> matchmaking_;
    std::unique_ptr<Halls> halls_;
    std::unique_ptr<LobbyServer> lobby_;
    std::unique_ptr<FileHost> files_;
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

/// Whether something answers on the ports of these settings.
bool answers(const Settings& settings);

}  // namespace localserver
