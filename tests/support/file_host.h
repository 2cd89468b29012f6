#pragma once

#include <httplib.h>

#include <map>
#include <mutex>
#include <string>
#include <thread>

/// A web server of a test's own: it gives out what is put into it, and 404 for the rest.
class FileHost {
  public:
    FileHost() : port_(server_.bind_to_any_port("127.0.0.1")) {
        server_.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            std::lock_guard guard(lock_);
            ++asked_[request.path];
            const auto file = files_.find(request.path);
            response.status = file == files_.end() ? 404 : 200;
            if (file != files_.end()) response.set_content(file->second, "text/plain");
        });
        server_.set_keep_alive_max_count(1);  // else it stops only when old connections run out
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~FileHost() {
        server_.stop();
        thread_.join();
    }

    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_) + "/"; }
    void put(const std::string& path, const std::string& content) {
        std::lock_guard guard(lock_);
        files_[path] = content;
    }
    int asked(const std::string& path) {
        std::lock_guard guard(lock_);
        return asked_[path];
    }

  private:
    httplib::Server server_;
    int port_;
    std::mutex lock_;
    std::map<std::string, std::string> files_;
    std::map<std::string, int> asked_;
    std::thread thread_;
};
