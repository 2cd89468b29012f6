#pragma once

#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/grpcpp.h>

#include <list>
#include <mutex>

#include "localserver/base/certificate.h"
#include "localserver/base/faults.h"
#include "localserver/lobby/rpcs.h"

namespace localserver {

/// Answers remote calls: the same ones on a plain port, where clients ask first, and on one with TLS.
class LobbyServer : private grpc::CallbackGenericService {
  public:
    /// Port 0 takes any free one.
    LobbyServer(World& world, Faults& faults, Rpcs rpcs, const Certificate& certificate, int plain_port, int tls_port);
    ~LobbyServer() override;

    int plainPort() const { return plain_port_; }
    int tlsPort() const { return tls_port_; }

    /// Lets time pass for answers that are ordered to be late.
    void tick();

  private:
    struct Outcome {
        grpc::Status status;
        std::string reply;
    };
    class Call;
    struct Held {
        Call* call;
        std::int64_t due;
        Outcome outcome;
    };

    grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override;
    /// Answers now or, when that is ordered, later.
    void receive(Call& call, const std::string& request);
    Outcome answer(const std::string& method, const grpc::CallbackServerContext& context, const std::string& request);

    World& world_;
    Faults& faults_;
    const Rpcs rpcs_;
    std::mutex held_mutex_;
    std::list<Held> held_;
    bool stopping_ = false;
    int plain_port_, tls_port_;
    std::unique_ptr<grpc::Server> server_;
};

}  // namespace localserver
