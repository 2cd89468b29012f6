/*
 * Accepts connections on a thread of its own and passes their sockets to gRPC through external
 * acceptors. Ports are added before the builder makes the server, and the thread starts once that
 * runs. It reads the list of doors without a lock, so the list must not change after open().
 */
#include "localserver/lobby/doors.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <vector>

#include "localserver/base/listener.h"

namespace localserver {

Doors::~Doors() {
    closing_ = true;
    // The thread polls the listeners, so it has to end before they are closed; it notices the flag
    // within about one turn.
    if (thread_.joinable()) thread_.join();
    for (const Door& door : doors_) close(door.listener);
}

int Doors::add(int port, const std::shared_ptr<grpc::ServerCredentials>& credentials, grpc::ServerBuilder& builder) {
    using Type = grpc::ServerBuilder::experimental_type::ExternalConnectionType;
    const int listener = listenOn(port);
    doors_.push_back({listener, builder.experimental().AddExternalConnectionAcceptor(Type::FROM_FD, credentials)});
    return port;
}

void Doors::open() {
    thread_ = std::thread([this] { letIn(); });
}

void Doors::letIn() {
    constexpr int turn = 20;  // milliseconds until the thread looks around by itself
    std::vector<pollfd> listeners;
    for (const Door& door : doors_) listeners.push_back({door.listener, POLLIN, 0});
    while (!closing_) {
        ::poll(listeners.data(), listeners.size(), turn);
        auto listener = listeners.begin();
        for (const Door& door : doors_) {
            // The iterator moves on even for a quiet door, which keeps it in step with the list of
            // doors.
            if (!(listener++)->revents) continue;
            const int socket = accept4(door.listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
            if (socket < 0) continue;
            const int on = 1;
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            grpc::experimental::ExternalConnectionAcceptor::NewConnectionParameters guest;
            guest.listener_fd = door.listener;
            guest.fd = socket;
            door.inside->HandleNewConnection(&guest);
        }
    }
}

}  // namespace localserver
