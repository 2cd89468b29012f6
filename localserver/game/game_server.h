#pragma once

#include <list>

#include "localserver/base/faults.h"
#include "localserver/base/world.h"
#include "localserver/game/connection.h"

namespace localserver {

/// The game server's socket: knows who is connected, answers handshakes and heartbeats and hands on everything else.
/// Except for `poll`, the world's lock must be held.
class GameServer {
  public:
    /// Port 0 takes any free one.
    GameServer(World& world, Faults& faults, int port);
    ~GameServer();

    int port() const { return port_; }

    /// A player has introduced himself, for the first time or after a loss.
    std::function<void(std::int64_t uid)> greeted = nullptr;
    /// What players ask after their handshake.
    std::function<void(std::int64_t uid, const Frame& request)> request = nullptr;

    void send(std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message,
              std::uint32_t seq = push_seq);
    bool connected(std::int64_t uid) const { return find(uid) != nullptr; }
    void drop(std::int64_t uid);

    /// Waits at most so long for something to arrive, and deals with it.
    void poll(int milliseconds);

  private:
    /// Replies carry their request's number. Nobody counts this far, so a push is never taken for a reply.
    static constexpr std::uint32_t push_seq = 0xffffffff;

    Connection* find(std::int64_t uid) const;
    void accept();
    void receive(Connection& connection, const Frame& frame);
    void catchUp(Connection& connection);
    void admit(Connection& connection, const Frame& frame);
    void handle(Connection& connection, const Frame& frame);
    void shakeHands(Connection& connection, const Frame& frame);
    bool misbehave(Connection& connection, const Frame& frame);
    static void reply(Connection& connection, const Frame& request, Common::Cmd command, const std::string& body);

    World& world_;
    Faults& faults_;
    int listener_;
    int port_;
    std::list<Connection> connections_;
};

}  // namespace localserver
