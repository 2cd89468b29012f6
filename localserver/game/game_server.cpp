/*
 * Runs the socket side of the game from one poll loop. Each round drops closed connections, waits,
 * then reads, accepts and takes up delayed frames. A frame passes `receive`, where a fault set for
 * tests may catch it, then `admit`, which holds back what comes before the handshake, and then
 * `handle`, which answers handshakes and heartbeats itself and gives the rest to `request` inside
 * a database transaction. A connection's uid is the link between player and socket: it is 0 until
 * the handshake succeeds, and pushes find their way by it.
 */
#include "localserver/game/game_server.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "localserver/base/listener.h"
#include "localserver/players/accounts.h"
#include "protocol/common/game_common.pb.h"
#include "protocol/socket/handshake.pb.h"
#include "protocol/socket/sys_classify_user_info_update.pb.h"
#include "protocol/socket/sys_notify.pb.h"

namespace localserver {
namespace {

constexpr size_t most_early_frames = 64, longest_early_frame = 4096;

Proto::SysNotify::S2CSysNotify signedInElsewhere() {
    Proto::SysNotify::S2CSysNotify notification;
    Proto::SysNotify::SingleSysNotify& item = *notification.add_notify_list();
    item.set_biz(Proto::SysNotify::UserInfoUpdateNty);
    item.set_classify(Proto::SysClassifyUserInfoUpdate::UiucAccount);
    return notification;
}

}  // namespace

GameServer::GameServer(World& world, Faults& faults, int port)
    : world_(world), faults_(faults), listener_(listenOn(port)), port_(port) {}

GameServer::~GameServer() {
    close(listener_);
}

// Closed connections stay in the list until the next `poll` and are passed over here, so a player
// who is back already is found on his new one.
Connection* GameServer::find(std::int64_t uid) const {
    for (const Connection& connection : connections_)
        if (connection.uid == uid && !connection.closed()) return const_cast<Connection*>(&connection);
    return nullptr;
}

void GameServer::send(std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message,
                      std::uint32_t seq) {
    Connection* connection = find(uid);
    if (!connection) return;
    const Frame frame{.command = static_cast<std::uint32_t>(command),
                      .uid = static_cast<std::uint64_t>(uid),
                      .seq = seq,
                      .body = message.SerializeAsString()};
    connection->send(frame.bytes());
}

void GameServer::drop(std::int64_t uid) {
    if (Connection* connection = find(uid)) connection->close();
}

// The lock is released while waiting, so that other threads can work and send. The pointers
// collected before stay good meanwhile: a std::list doesn't move its elements, and only this
// function removes any. So just one thread may call it.
void GameServer::poll(int milliseconds) {
    std::vector<pollfd> sockets{{listener_, POLLIN, 0}};
    std::vector<Connection*> connections;
    {
        const std::lock_guard lock(world_.mutex);
        connections_.remove_if([](const Connection& connection) { return connection.closed(); });
        for (Connection& connection : connections_) {
            connections.push_back(&connection);
            // Asked for only when something is left to send. A socket is writable nearly all the
            // time, and the wait would otherwise end at once, round after round.
            const short unsent = connection.hasUnsent() ? POLLOUT : 0;
            sockets.push_back({connection.socket(), static_cast<short>(POLLIN | unsent), 0});
        }
    }
    ::poll(sockets.data(), sockets.size(), milliseconds);

    const std::lock_guard lock(world_.mutex);
    for (size_t i = 0; i < connections.size(); ++i) {
        // Entry 0 of `sockets` is the listener, so connection i belongs to entry i + 1.
        Connection& connection = *connections[i];
        if (sockets[i + 1].revents & POLLOUT) connection.flush();
        // Also true for errors and hang-ups, which the system reports unasked; reading then finds
        // the end and marks the connection as closed.
        if (sockets[i + 1].revents & ~POLLOUT)
            for (const Frame& frame : connection.receive()) receive(connection, frame);
    }
    if (sockets[0].revents) accept();

    // Done even when nothing arrived, as a delayed frame falls due without any sign from the
    // socket.
    for (Connection& connection : connections_) catchUp(connection);
}

void GameServer::catchUp(Connection& connection) {
    std::deque<Frame> due;
    std::erase_if(connection.late, [&, now = world_.clock()](Connection::Late& late) {
        if (late.due > now) return false;
        due.push_back(std::move(late.frame));
        return true;
    });
    // Goes to `admit` and not to `receive`, so a delayed frame doesn't meet the faults a second
    // time.
    for (const Frame& frame : due)
        if (!connection.closed()) admit(connection, frame);
}

// Takes one client per round; others keep the listener readable and come next. A failed accept
// changes nothing.
void GameServer::accept() {
    const int socket = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket >= 0) connections_.emplace_back(socket);
}

void GameServer::receive(Connection& connection, const Frame& frame) {
    // Checked for each frame, since an earlier one of the same batch may have ended the
    // connection.
    if (!connection.leaving() && !misbehave(connection, frame)) admit(connection, frame);
}

void GameServer::admit(Connection& connection, const Frame& frame) {
    if (connection.uid != 0 || frame.command == Common::KHandshakeReq) return handle(connection, frame);
    // Clients may ask before they have introduced themselves.
    connection.early.push_back(frame);
    // The 65th waiting frame ends the connection, as does a body of more than 4096 bytes: nobody
    // has proved yet who he is.
    if (connection.early.size() > most_early_frames || frame.body.size() > longest_early_frame) connection.close();
}

// Errors stop here, so one bad request costs neither the loop nor the connection. Early frames
// come through here one by one, and a failing one doesn't keep the next from its turn.
void GameServer::handle(Connection& connection, const Frame& frame) try {
    if (frame.command == Common::KHandshakeReq) return shakeHands(connection, frame);
    if (frame.uid != static_cast<std::uint64_t>(connection.uid)) {
        log("a frame of " + std::to_string(frame.uid) + " on the connection of " + std::to_string(connection.uid));
        return;
    }
    if (frame.command == Common::KHeartbeatReport) {
        Proto::Handshake::S2CHeartbeatRsp answer;
        answer.set_timestamp(static_cast<std::uint64_t>(world_.clock()));
        return reply(connection, frame, Common::KHeartbeatRsp, answer.SerializeAsString());
    }
    Database::Transaction transaction(world_.database);
    if (request) request(connection.uid, frame);
    // Not reached when `request` throws.
    transaction.keep();
} catch (const std::exception& error) {
    log("command " + std::to_string(frame.command) + " of " + std::to_string(connection.uid) +
        " failed: " + error.what());
}

void GameServer::shakeHands(Connection& connection, const Frame& frame) {
    Proto::Handshake::C2SHandshakeReq hello;
    const auto uid = static_cast<std::int64_t>(frame.uid);
    // 0 stands for a connection without a handshake, so it can't be a player. The token is looked
    // at only when the message could be read.
    const bool good = hello.ParseFromString(frame.body) && uid != 0 && opensSession(world_, uid, hello.token());
    Proto::Handshake::S2CHandshakeRsp answer;
    answer.mutable_rsp_head()->set_code(good ? CommonRsp::Success : CommonRsp::TokenInvalid);
    answer.set_random(hello.random());
    answer.set_timestamp(static_cast<std::uint64_t>(world_.clock()));
    // Sent before anything else, refusals too: `closeWhenSent` lets nothing more through, and
    // `greeted` and the early frames may cause answers that have to come after this one.
    reply(connection, frame, Common::KHandshakeRsp, answer.SerializeAsString());
    log("handshake of " + std::to_string(uid) + (good ? "" : " refused"));
    if (!good) return connection.closeWhenSent();

    // If the same device shook hands at 5000 and this hello says 4000, the new line closes and the
    // older connection stays. Otherwise the notice below still reaches the other one, because this
    // connection doesn't have the uid yet.
    if (Connection* other = find(uid); other && other != &connection) {
        // A line that was stalled may deliver a handshake that its client has given up long ago.
        if (other->device == hello.device_id() && other->shaken_at > hello.timestamp())
            return connection.closeWhenSent();
        // Who comes back after a loss has left that connection and hears nothing of it. Everybody else, another game on
        // the same device too, would come back at once and the two take the place from each other for ever.
        send(uid, Common::KSysNotify, signedInElsewhere());
        other->closeWhenSent();
        // Two connections with one uid would leave it to their order in the list who gets the
        // pushes.
        other->uid = 0;
    }
    connection.welcome();
    // Set before `greeted`, so that what is sent from there finds this connection.
    connection.uid = uid;
    connection.device = hello.device_id();
    connection.shaken_at = hello.timestamp();
    if (greeted) greeted(uid);
    // The queue is emptied first and its frames are handled in the order they came.
    for (const Frame& early : std::exchange(connection.early, {})) handle(connection, early);
}

// True means that the frame is used up and must not be handled; false lets it go on as usual.
bool GameServer::misbehave(Connection& connection, const Frame& frame) {
    const auto command = static_cast<Common::Cmd>(frame.command);
    GameCommon::GameSrvMessage inner;  // in-match requests are ordered by their own names
    const bool play = command == Common::KRoomSrvReq && inner.ParseFromString(frame.body);
    const auto fault = faults_.take(play ? GameCommon::Match3SEL_Name(static_cast<GameCommon::Match3SEL>(inner.cmd()))
                                         : Common::Cmd_Name(command));
    if (!fault) return false;
    switch (fault->how) {
        case Fault::How::late:
            // With the clock at 10000 and an amount of 3000, `catchUp` takes it up in the first
            // round from 13000 on.
            connection.late.push_back({world_.clock() + fault->amount, frame});
            return true;
        case Fault::How::never:
            return true;
        case Fault::How::code: {
            GameCommon::GameSrvMessage answer;
            answer.mutable_rsp_head()->set_code(fault->amount);
            // An answer's number is its request's plus one, for the inner command as for the outer
            // one below.
            if (play) answer.set_cmd(inner.cmd() + 1);
            reply(connection, frame, static_cast<Common::Cmd>(command + 1), answer.SerializeAsString());
            return true;
        }
        case Fault::How::cut:
            // The request itself is carried out. Only the next frame to this client, reply or
            // push, breaks off halfway.
            connection.cut_next = true;
            return false;
        case Fault::How::drop:
            connection.close();
            return true;
    }
    return false;
}

// Writes to the given connection instead of searching by uid, as a client whose handshake is
// refused has none.
void GameServer::reply(Connection& connection, const Frame& request, Common::Cmd command, const std::string& body) {
    const Frame frame{
        .command = static_cast<std::uint32_t>(command), .uid = request.uid, .seq = request.seq, .body = body};
    connection.send(frame.bytes());
}

}  // namespace localserver
