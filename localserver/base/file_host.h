#pragma once

#include <functional>
#include <mutex>
#include <string>

#include "localserver/base/http_server.h"

namespace localserver {

/// Hands out the files of a folder over HTTP: tables with the list of their versions, icons, the review version.
class FileHost {
  public:
    /// Port 0 takes any free one.
    FileHost(const std::string& folder, int port);

    int port() const { return server_.port(); }

    /// From now on there is a page for each code that this knows. It runs on the host's thread.
    void invite(std::function<bool(const std::string& code)> known);

  private:
    Page find(const std::string& path);
    bool invites(const std::string& code);

    const std::string folder_;
    std::mutex mutex_;
    std::function<bool(const std::string& code)> invites_ = [](const std::string&) { return false; };
    HttpServer server_;  // the last one, because it asks for pages at once
};

}  // namespace localserver
