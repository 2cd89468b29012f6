/*
 * Serves one GET per connection from a single thread that polls all sockets. In each round run()
 * drops the visitors who are gone, waits for events and lets every ready visitor take a step:
 * receive() gathers the request and asks find_ for the page, answer() lays out the head, and
 * send() passes on what the socket takes. unsent_ decides the direction: while it holds something
 * the visitor writes, otherwise he reads. Sockets are never waited for one by one, but find_ runs
 * on this thread and holds up everybody while it works.
 */
#include "localserver/base/http_server.h"

#include <fmt/format.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <fstream>
#include <map>
#include <vector>

#include "localserver/base/listener.h"
#include "localserver/base/world.h"

namespace localserver {
namespace {

using std::chrono::steady_clock;

constexpr int turn = 20;  // milliseconds until the thread looks around by itself
constexpr size_t longest_request = 8192;
constexpr size_t most_visitors = 256;
constexpr size_t piece = 64 << 10;  // of a file, that is in memory at a time
/// A request comes in one go; and who takes nothing of his answer for so long has gone.
constexpr std::chrono::seconds patience{10};

const std::map<int, const char*> names{
    {200, "OK"}, {400, "Bad Request"}, {404, "Not Found"}, {405, "Method Not Allowed"}};

/// The path that a request asks for; a page that says what is wrong with it is put into `refusal`.
std::string pathIn(const std::string& request, Page& refusal) {
    const std::string line = request.substr(0, request.find("\r\n"));
    // With no space at all, find gives npos and adding 1 wraps it to 0, which the next line tests.
    // In "GET /a?b HTTP/1.1" path is 4 and end is 6, so "/a" comes out and the query is left off.
    const size_t path = line.find(' ') + 1, end = line.find_first_of(" ?", path);
    if (path == 0 || end == std::string::npos) {
        refusal.status = 400;
    } else if (!line.starts_with("GET ")) {
        refusal.status = 405;
    }
    // The refusal may already carry a 400 from the caller, which leaves the path empty too.
    return refusal.status == 200 ? line.substr(path, end - path) : "";
}

}  // namespace

/// One connection, for one request.
class HttpServer::Visitor {
  public:
    explicit Visitor(int socket) : socket_(socket) {}
    ~Visitor() { close(socket_); }
    Visitor(const Visitor&) = delete;
    Visitor& operator=(const Visitor&) = delete;

    // Only the direction in use is awaited: a socket is nearly always writable, so asking for
    // POLLOUT while reading would make poll return at once.
    pollfd awaited() const { return {socket_, static_cast<short>(answering() ? POLLOUT : POLLIN), 0}; }
    bool gone() const { return gone_ || steady_clock::now() > patient_until_; }
    bool answering() const { return !unsent_.empty(); }

    // A page that throws costs only this visitor his connection; uncaught, it would end the whole
    // program from the server's thread.
    void go(const Find& find) try {
        if (answering())
            send();
        else
            receive(find);
    } catch (const std::exception& error) {
        log(std::string("a page failed: ") + error.what());
        gone_ = true;
    }

  private:
    void receive(const Find& find) {
        char buffer[16384];
        const ssize_t size = recv(socket_, buffer, sizeof buffer, MSG_DONTWAIT);
        // 0 means that the other side has closed; EAGAIN and EINTR only mean that there is nothing
        // yet.
        if (size == 0 || (size < 0 && errno != EAGAIN && errno != EINTR)) gone_ = true;
        // What comes after the answer is read only so that the answer does not perish with it.
        if (size <= 0 || answered_) return;
        request_.append(buffer, static_cast<size_t>(size));
        const bool complete = request_.find("\r\n\r\n") != std::string::npos;
        // Waits for the blank line that ends the head. 8192 bytes or more without one are answered
        // with 400.
        if (!complete && request_.size() < longest_request) return;
        Page page;
        if (!complete) page.status = 400;
        const std::string path = pathIn(request_, page);
        answer(page.status == 200 ? find(path) : page);
        request_ = {};
    }

    void answer(const Page& page) {
        std::uintmax_t size = page.text.size();
        if (!page.file.empty()) {
            file_.open(page.file, std::ios::binary);
            // Throws when the file is missing, before any byte is sent; go() then drops the
            // visitor.
            size = std::filesystem::file_size(page.file);
        }
        unsent_ = fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
                              page.status, names.at(page.status), page.type, size, page.text);
        answered_ = true;
        send();
    }

    void send() {
        while (answering()) {
            const ssize_t size = ::send(socket_, unsent_.data(), unsent_.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
            if (size < 0) {
                // A full socket buffer is no failure: the rest stays in unsent_ until poll reports
                // room.
                gone_ = errno != EAGAIN && errno != EINTR;
                return;
            }
            // Only progress in sending extends the time; a request that trickles in does not.
            patient_until_ = steady_clock::now() + patience;
            unsent_.erase(0, static_cast<size_t>(size));
            // A file of 100 KiB goes out as 64, then 36, then 0 KiB; the last leaves unsent_ empty
            // and ends the loop.
            if (unsent_.empty() && file_.is_open()) readOn();
        }
        // Closes only the sending half. The visitor stays to read until the other side closes or
        // patience ends, since closing with unread input could reset the connection and lose the
        // answer.
        shutdown(socket_, SHUT_WR);
    }

    void readOn() {
        unsent_.resize(piece);
        file_.read(unsent_.data(), static_cast<std::streamsize>(piece));
        unsent_.resize(static_cast<size_t>(file_.gcount()));
    }

    const int socket_;
    std::string request_, unsent_;
    std::ifstream file_;
    bool answered_ = false, gone_ = false;
    steady_clock::time_point patient_until_ = steady_clock::now() + patience;
};

// The thread is the last member, so all that run() uses exists before it starts.
HttpServer::HttpServer(int port, Find find)
    : find_(std::move(find)), port_(port), listener_(listenOn(port_)), thread_([this] { run(); }) {}

HttpServer::~HttpServer() {
    stopping_ = true;
    thread_.join();
    // Closed only after the thread has ended, as it polls this socket until then.
    close(listener_);
}

void HttpServer::run() {
    std::vector<pollfd> sockets;
    while (!stopping_) {
        visitors_.remove_if([](const Visitor& visitor) { return visitor.gone(); });
        sockets.assign(1, {listener_, POLLIN, 0});
        for (const Visitor& visitor : visitors_) sockets.push_back(visitor.awaited());
        ::poll(sockets.data(), sockets.size(), turn);
        // Entry 0 is the listener, and the visitors follow in the order of their list, so the list
        // must not change between filling sockets and this walk.
        auto socket = sockets.begin();
        for (Visitor& visitor : visitors_)
            if ((++socket)->revents) visitor.go(find_);
        // Comes last because it adds and removes visitors.
        if (sockets[0].revents) accept();
    }
}

void HttpServer::accept() {
    const int socket = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket < 0) return;
    if (visitors_.size() == most_visitors) {
        // Who still gets his file is the last to go.
        const auto silent = std::ranges::find_if_not(visitors_, &Visitor::answering);
        visitors_.erase(silent == visitors_.end() ? visitors_.begin() : silent);
    }
    visitors_.emplace_back(socket);
}

}  // namespace localserver
