/*
 * Opens a TCP socket that listens on the loopback address only, so other machines cannot reach it.
 * The caller owns the returned socket, and port is updated to the one in use.
 */
#include "localserver/base/listener.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>
#include <string>

namespace localserver {

int listenOn(int& port) {
    const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    // Lets a restarted server take its port again while old connections still linger.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (bind(listener, plain, size) != 0 || listen(listener, SOMAXCONN) != 0 ||
        getsockname(listener, plain, &size) != 0) {
        close(listener);
        throw std::runtime_error("port " + std::to_string(port) + " is taken; another local server may run");
    }
    // getsockname has filled in the real address, so a requested 0 becomes the port the system
    // chose.
    port = ntohs(address.sin_port);
    return listener;
}

}  // namespace localserver
