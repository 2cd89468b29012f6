#pragma once

#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>

#include "localserver/base/certificate.h"
#include "localserver/server.h"
#include "tests/support/held_port.h"
#include "tests/support/temp_folder.h"

/// A local server on free ports with an empty database, and a clock that tests can wind on.
class TestServer {
  public:
    /// Time runs so many times as fast as it does outside. At 0 it goes on by `wind` only, and the game by `step`.
    explicit TestServer(int speed = 1, std::string host = BUNDLES "/host")
        : speed_(speed), begun_(now()), host_(std::move(host)) {
        // Clients read their trusted certificates once in a process, so all its servers share one.
        for (const char* file : {"certificate.pem", "key.pem"})
            std::filesystem::copy(trusted() / file, data_.path / file);
        settings_.paymentAppId = "0123456789abcdef";
        settings_.startGatewayPort = ports_[0].number();
        settings_.tlsGatewayPort = ports_[1].number();
        settings_.gameServerPort = ports_[2].number();
        settings_.httpPort = ports_[3].number();
        settings_.voicePort = ports_[4].number();
        start();
    }

    localserver::LocalServer& operator*() { return *server_; }
    localserver::LocalServer* operator->() { return server_.get(); }

    /// Ends it and starts it again on the same ports and data.
    void restart() {
        stop();
        start();
    }
    void stop() { server_.reset(); }
    void start() {
        server_ = std::make_unique<localserver::LocalServer>(
            localserver::ServerOptions{.data = data_.path,
                                       .host = host_,
                                       .settings = settings_,
                                       .clock = [this] { return begun_ + (now() - begun_) * speed_ + wound_; },
                                       .stepped = speed_ == 0});
    }
    void wind(std::int64_t milliseconds) { wound_ += milliseconds; }

  private:
    static std::int64_t now() {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    }

    /// The folder of the certificate that this process trusts.
    static const std::filesystem::path& trusted() {
        static const TempFolder folder(freshName());
        static const bool ready = [] {
            localserver::certificateIn(folder.path);
            return setenv("GRPC_DEFAULT_SSL_ROOTS_FILE_PATH", (folder.path / "certificate.pem").c_str(), 1) == 0;
        }();
        return ready ? folder.path : throw std::runtime_error("no environment");
    }
    static std::string freshName() {
        static int last = 0;
        return "server-" + std::to_string(getpid()) + "-" + std::to_string(++last);
    }

    const int speed_;
    const std::int64_t begun_;
    const std::string host_;
    std::atomic<std::int64_t> wound_ = 0;
    TempFolder data_{freshName()};
    const HeldPort ports_[5];
    Settings settings_;
    std::unique_ptr<localserver::LocalServer> server_;
};
