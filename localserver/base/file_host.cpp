#include "localserver/base/file_host.h"

#include <arpa/inet.h>
#include <httplib.h>
#include <sys/socket.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

namespace localserver {
namespace {

constexpr const char* version_list = "/Config/version.txt";

/// The tables, each with a version made from its contents: whoever changes one need do nothing else.
std::string versionsIn(const std::string& folder) {
    const std::filesystem::directory_iterator files(folder);
    auto versions = nlohmann::json::array();
    for (const std::filesystem::path& path : std::set<std::filesystem::path>(begin(files), end(files))) {
        std::ifstream file(path, std::ios::binary);
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        versions.push_back({{"name", path.filename()}, {"version", std::to_string(std::hash<std::string>()(text))}});
    }
    return nlohmann::json{{"files", versions}}.dump();
}

/// Ends all connections to this port. The library knows only its listening socket, and would wait for seconds until
/// clients that keep silent have run out.
void hangUp(int port) {
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
        const int file = std::stoi(entry.path().filename());
        sockaddr_in own{};
        socklen_t size = sizeof own;
        if (getsockname(file, reinterpret_cast<sockaddr*>(&own), &size) == 0 && own.sin_family == AF_INET &&
            ntohs(own.sin_port) == port)
            shutdown(file, SHUT_RDWR);
    }
}

}  // namespace

FileHost::FileHost(const std::string& folder, int port) : server_(std::make_unique<httplib::Server>()), port_(port) {
    if (!server_->set_mount_point("/", folder)) throw std::runtime_error(folder + " is no folder");
    server_->set_pre_routing_handler([folder](const httplib::Request& request, httplib::Response& response) {
        if (request.path != version_list) return httplib::Server::HandlerResponse::Unhandled;
        response.set_content(versionsIn(folder + "/Config"), "application/json");
        return httplib::Server::HandlerResponse::Handled;
    });
    addPages();
    takePort();
    thread_ = std::thread([this] { server_->listen_after_bind(); });
}

/// What players see of the game in a browser.
void FileHost::addPages() {
    server_->Get("/store", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(
            "Wool Duel's page in the store. Newer versions are installed here, "
            "and players rate it here.\n",
            "text/plain");
    });
    server_->Get("/i/([A-Za-z0-9]+)", [this](const httplib::Request& request, httplib::Response& response) {
        const std::string code = request.matches[1];
        const std::lock_guard lock(mutex_);
        if (!invites_(code)) {
            response.status = 404;
            return;
        }
        response.set_content(
            "A friend invites you to play Wool Duel. Start the game with\n\n"
            "    ./play --as NAME --invited " +
                code + "\n\nand both of you get wool.\n",
            "text/plain");
    });
}

void FileHost::takePort() {
    // Idle connections would keep the few threads busy, and the next client waits for seconds until they run out.
    server_->set_keep_alive_max_count(1);
    server_->set_read_timeout(1);
    server_->new_task_queue = [] { return new httplib::ThreadPool(32); };
    socket_t listener = -1;
    // Otherwise a second server would quietly share the port.
    server_->set_socket_options([&listener](socket_t socket) {
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        listener = socket;
    });
    const int wanted = port_;
    if (wanted == 0)
        port_ = server_->bind_to_any_port("127.0.0.1");
    else if (!server_->bind_to_port("127.0.0.1", wanted))
        port_ = -1;
    if (port_ <= 0)
        throw std::runtime_error("port " + std::to_string(wanted) + " is taken; another local server may run");
    // The library lets five connections wait. A client that loads all tables makes more, and those that are turned away
    // come again only after a second.
    listen(listener, SOMAXCONN);
}

void FileHost::invite(std::function<bool(const std::string& code)> known) {
    const std::lock_guard lock(mutex_);
    invites_ = std::move(known);
}

FileHost::~FileHost() {
    // A server that is told to stop before it runs would run for ever.
    while (!server_->is_running()) std::this_thread::yield();
    server_->stop();
    hangUp(port_);
    thread_.join();
}

}  // namespace localserver
