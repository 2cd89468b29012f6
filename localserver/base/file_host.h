#pragma once

#include <memory>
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

  private:
    std::unique_ptr<httplib::Server> server_;
    int port_;
    std::thread thread_;
};

}  // namespace localserver
