/*
 * Declares a gRPC server for tests that listens on a free local port, keeps the calls it gets and
 * lets the test's function choose the answers. Tests read the calls from a copy.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <grpcpp/support/status.h>

#include "net/locked.h"

namespace grpc {
class Server;
}

/// A lobby server that keeps every call and answers as it is told.
class RecordingServer {
  public:
    struct Call {
        std::string path;
        std::multimap<std::string, std::string> head;
        std::string request;
    };
    struct Answer {
        // Serialized message, sent if the status is OK.
        std::string reply;
        grpc::Status status;
    };

    /// `answer` runs on the server's threads.
    explicit RecordingServer(std::function<Answer(const Call&)> answer);
    ~RecordingServer();

    std::string target() const { return "127.0.0.1:" + std::to_string(port_); }
    int port() const { return port_; }
    std::vector<Call> calls() const { return calls_.get(); }

  private:
    class Service;
    class Reactor;

    std::function<Answer(const Call&)> answer_;
    Locked<std::vector<Call>> calls_;
    std::unique_ptr<Service> service_;
    // Declared after service_, so it is destroyed first and never outlives the service registered
    // with it.
    std::unique_ptr<grpc::Server> server_;
    int port_ = 0;
};
