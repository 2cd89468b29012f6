#pragma once

#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/grpcpp.h>

#include <chrono>
#include <string>

#include "localserver/game/frame.h"
#include "protocol/account/sso.pb.h"
#include "protocol/common/common.pb.h"
#include "tests/support/local_server.h"

namespace localserver {

// A socket that is connected to this port. Throws when nobody listens there.
int connectTo(int port);

// Speaks the protocols by itself, without any of the game's client.
class RawClient {
  public:
    RawClient(TestServer& server, std::string device);
    ~RawClient();

    // Signs in as the device's account.
    const Sso::SignInResponse& signIn();
    std::int64_t uid() const { return account_.uid(); }

    // Calls "/package.Service/Rpc".
    template <class Reply, class Request>
    Reply call(const std::string& path, const Request& request) {
        Reply reply;
        last_status = callRaw(path, request.SerializeAsString(), reply);
        return reply;
    }
    grpc::Status callRaw(const std::string& path, const std::string& request, google::protobuf::Message& reply);
    grpc::Status last_status;
    // After it a call has failed. Busy machines take their time.
    std::chrono::seconds patience{30};

    // Opens the game server's socket, with a handshake of that time.
    void connect(std::uint64_t timestamp = 0);
    void send(std::uint32_t command, const std::string& body = "");
    void sendRaw(const std::string& bytes);
    // The next frame; none when the connection ended or nothing came within the time.
    std::optional<Frame> receive(int milliseconds = 5000);
    // The next one with this command; others before it are dropped.
    std::optional<Frame> await(std::uint32_t command, int milliseconds = 30000);

  private:
    const Settings settings_;
    const std::string device_;
    std::shared_ptr<grpc::Channel> channel_;
    Sso::SignInResponse account_;
    int socket_ = -1;
    std::uint32_t seq_ = 0;
    std::string received_;
};

}  // namespace localserver
