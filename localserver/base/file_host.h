#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace localserver {

/// Hands out the files of a folder over HTTP: tables with the list of their versions, icons, the review version.
class FileHost {
  public:
    /// Port 0 takes any free one.
    FileHost(const std::string& folder, int port);
    ~FileHost();

    int port() const { return port_; }

    /// From now on there is a page for each code that this knows. It runs on the host's threads.
    void invite(std::function<bool(const std::string& code)> known);

  private:
    class Server;

    void addPages(const std::string& folder);
    bool invites(const std::string& code);

    int port_;
    std::unique_ptr<Server> server_;
    std::mutex mutex_;
    std::function<bool(const std::string& code)> invites_ = [](const std::string&) { return false; };
    std::thread thread_;
};

}  // namespace localserver
