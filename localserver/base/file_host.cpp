#include "localserver/base/file_host.h"

#include <httplib.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "localserver/base/listener.h"

namespace localserver {
namespace {

namespace fs = std::filesystem;

/// The tables, each with a version made from its contents: whoever changes one need do nothing else.
std::string versionsIn(const std::string& folder) {
    const fs::directory_iterator files(folder);
    auto versions = nlohmann::json::array();
    for (const fs::path& path : std::set<fs::path>(begin(files), end(files))) {
        std::ifstream file(path, std::ios::binary);
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        versions.push_back({{"name", path.filename()}, {"version", std::to_string(std::hash<std::string>()(text))}});
    }
    return nlohmann::json{{"files", versions}}.dump();
}

}  // namespace

class FileHost::Server : public httplib::Server {
  public:
    /// By itself the library would quietly share the port with a second server, and let only five connections wait.
    void takePort(int& port) { svr_sock_ = listenOn(port); }
};

FileHost::FileHost(const std::string& folder, int port) : port_(port), server_(std::make_unique<Server>()) {
    if (!server_->set_mount_point("/", folder)) throw std::runtime_error(folder + " is no folder");
    addPages(folder);
    // Each thread serves one connection, and waits for it when it is silent: on a busy machine a request may come late.
    // The server's end waits as long.
    constexpr int threads = 128, patience = 3;
    server_->new_task_queue = [] { return new httplib::ThreadPool(threads); };
    server_->set_keep_alive_max_count(1);
    server_->set_keep_alive_timeout(patience);
    server_->set_read_timeout(patience);
    server_->takePort(port_);
    thread_ = std::thread([this] { server_->listen_after_bind(); });
}

FileHost::~FileHost() {
    // A server that is told to stop before it runs would run for ever.
    while (!server_->is_running()) std::this_thread::yield();
    server_->stop();
    thread_.join();
}

/// Beside the files there is what players see of the game in a browser.
void FileHost::addPages(const std::string& folder) {
    using httplib::Request, httplib::Response;
    server_->set_pre_routing_handler([](const Request& request, Response& response) {
        // Else it would take in whatever is sent along.
        if (request.method == "GET") return Server::HandlerResponse::Unhandled;
        response.status = 405;
        return Server::HandlerResponse::Handled;
    });
    server_->Get("/Config/version.txt", [folder](const Request&, Response& response) {
        response.set_content(versionsIn(folder + "/Config"), "application/json");
    });
    server_->Get("/store", [](const Request&, Response& response) {
        response.set_content(
            "Wool Duel's page in the store. Newer versions are installed here, "
            "and players rate it here.\n",
            "text/plain");
    });
    server_->Get("/i/([A-Za-z0-9]+)", [this](const Request& request, Response& response) {
        const std::string code = request.matches[1];
        if (!invites(code)) {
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

bool FileHost::invites(const std::string& code) {
    std::unique_lock lock(mutex_);
    const auto known = invites_;
    lock.unlock();  // it waits for the lobby, which may just be telling this host something
    return known(code);
}

void FileHost::invite(std::function<bool(const std::string& code)> known) {
    const std::lock_guard lock(mutex_);
    invites_ = std::move(known);
}

}  // namespace localserver
