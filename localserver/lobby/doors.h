#pragma once

#include <grpcpp/server_builder.h>

#include <atomic>
#include <list>
#include <memory>
#include <thread>

namespace localserver {

/// Takes the connections to the lobby's ports and hands them to the library that answers calls. That could do it by
/// itself, but once there was no file left for a connection, it would never take another one.
class Doors {
  public:
    Doors() = default;
    ~Doors();
    Doors(const Doors&) = delete;
    Doors& operator=(const Doors&) = delete;

    /// Port 0 takes any free one. Returns it; throws when it is taken.
    int add(int port, const std::shared_ptr<grpc::ServerCredentials>& credentials, grpc::ServerBuilder& builder);
    /// As soon as the builder's server runs.
    void open();

  private:
    struct Door {
        int listener;
        std::unique_ptr<grpc::experimental::ExternalConnectionAcceptor> inside;
    };

    void letIn();

    std::list<Door> doors_;
    std::atomic<bool> closing_ = false;
    std::thread thread_;
};

}  // namespace localserver
