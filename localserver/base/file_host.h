#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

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
    void addPages();
    /// Throws when it is taken.
    void takePort();

    std::unique_ptr<httplib::Server> server_;
    int port_;
    std::mutex mutex_;
    std::function<bool(const std::string& code)> invites_ = [](const std::string&) { return false; };
    std::thread thread_;
};

}  // namespace localserver
