#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <list>
#include <string>
#include <thread>

namespace localserver {

/// What somebody gets for an address: a text, or a file when one is named.
struct Page {
    int status = 200;
    const char* type = "text/plain";
    std::string text{};
    std::filesystem::path file{};
};

/// Answers GET over HTTP and takes no bodies. One thread serves all visitors by turns and waits for none of them, so
/// that nobody stands behind one who is slow or silent.
class HttpServer {
  public:
    using Find = std::function<Page(const std::string& path)>;

    /// `find` runs on the thread of this server. Port 0 takes any free one.
    HttpServer(int port, Find find);
    ~HttpServer();

    int port() const { return port_; }

  private:
    class Visitor;

    void run();
    void accept();

    const Find find_;
    int port_;
    const int listener_;
    std::list<Visitor> visitors_;  // the oldest first
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

}  // namespace localserver
