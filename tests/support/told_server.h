#pragma once

#include <google/protobuf/message.h>

#include <algorithm>

#include "tests/support/recording_server.h"

/// A lobby server that gives each rpc the reply that a test put there, and fails the others.
class ToldServer {
  public:
    void put(const std::string& rpc, const google::protobuf::Message& reply) {
        replies_.change([&](auto& all) { all[rpc] = reply.SerializeAsString(); });
    }
    void take(const std::string& rpc) {
        replies_.change([&](auto& all) { all.erase(rpc); });
    }
    /// How often it has been called.
    long asked(const std::string& rpc) const {
        const auto calls = server_.calls();
        return std::ranges::count_if(calls, [&](const auto& call) { return rpcOf(call) == rpc; });
    }
    int port() const { return server_.port(); }

  private:
    static std::string rpcOf(const RecordingServer::Call& call) { return call.path.substr(call.path.rfind('/') + 1); }

    Locked<std::map<std::string, std::string>> replies_;
    RecordingServer server_{[this](const RecordingServer::Call& call) -> RecordingServer::Answer {
        const auto all = replies_.get();
        const auto found = all.find(rpcOf(call));
        if (found == all.end()) return {"", grpc::Status(grpc::StatusCode::UNAVAILABLE, "no answer")};
        return {found->second, grpc::Status::OK};
    }};
};
