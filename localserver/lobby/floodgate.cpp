#include "localserver/lobby/floodgate.h"

#include <arpa/inet.h>
#include <malloc.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <utility>

#include "localserver/base/world.h"

namespace localserver {
namespace {

/// 0 for what is no socket.
int portOf(int file) {
    sockaddr_in6 own{};  // both kinds of addresses have the port at the same place
    socklen_t size = sizeof own;
    const bool known = getsockname(file, reinterpret_cast<sockaddr*>(&own), &size) == 0 &&
                       (own.sin6_family == AF_INET || own.sin6_family == AF_INET6);
    return known ? ntohs(own.sin6_port) : 0;
}

constexpr std::size_t piece = 1 << 20;

/// The library does not tell its sockets, so they are looked up among all files that the process may have. Those that
/// listen stay.
void hangUp(const std::vector<int>& ports) {
    for (int file = 0; file < getdtablesize(); ++file) {
        int listens = 0;
        socklen_t size = sizeof listens;
        if (std::ranges::find(ports, portOf(file)) == ports.end()) continue;
        if (getsockopt(file, SOL_SOCKET, SO_ACCEPTCONN, &listens, &size) != 0 || listens) continue;
        shutdown(file, SHUT_RDWR);
        // Nor is taken in what has arrived already.
        while (recv(file, nullptr, piece, MSG_DONTWAIT | MSG_TRUNC) > 0) continue;
    }
}

/// New files get the lowest number that is free.
bool filesRunOut() {
    const int next = eventfd(0, EFD_CLOEXEC);
    if (next >= 0) close(next);
    return next < 0 || next > getdtablesize() / 4 * 3;
}

}  // namespace

Floodgate::Floodgate(std::vector<int> ports, Memory used)
    : ports_(std::move(ports)), used_(std::move(used)), thread_([this] { watch(); }) {}

std::size_t Floodgate::memoryOfProcess() {
    const struct mallinfo2 memory = mallinfo2();
    return memory.uordblks + memory.hblkhd;
}

Floodgate::~Floodgate() {
    stopping_ = true;
    thread_.join();
}

void Floodgate::watch() {
    constexpr std::chrono::milliseconds turn{20};
    for (bool full = false; !stopping_; std::this_thread::sleep_for(turn)) {
        const bool before = std::exchange(full, used_() > limit || filesRunOut());
        if (full && !before) log("somebody fills the lobby: its calls end until there is room again");
        if (full) hangUp(ports_);
        if (before && !full) malloc_trim(0);
    }
}

}  // namespace localserver
