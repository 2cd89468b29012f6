/*
 * Serves whatever gRPC method is called, without generated stubs. Service makes one Reactor per
 * call, which reads a single message, records the call, asks answer_ what to say and finishes with
 * that. This happens on gRPC's threads, so the recorded calls sit behind Locked.
 */
#include "tests/net/recording_server.h"

#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/server.h>
#include <grpcpp/server_builder.h>

/// Lives for one call.
class RecordingServer::Reactor : public grpc::ServerGenericBidiReactor {
  public:
    Reactor(RecordingServer& server, grpc::GenericCallbackServerContext& context) : server_(server), context_(context) {
        StartRead(&buffer_);
    }

  private:
    void OnReadDone(bool ok) override {
        // No message could be read, so nothing is recorded and answer_ is not asked.
        if (!ok) return Finish(grpc::Status::CANCELLED);
        Call call{context_.method(), {}, {}};
        for (const auto& [name, value] : context_.client_metadata())
            call.head.emplace(std::string(name.data(), name.size()), std::string(value.data(), value.size()));
        call.request = bytes();
        // Recorded before it is answered, so a client that has its reply can rely on finding the
        // call in calls().
        server_.calls_.change([&](auto& calls) { calls.push_back(call); });
        const Answer answer = server_.answer_(call);
        if (!answer.status.ok()) return Finish(answer.status);
        const grpc::Slice slice(answer.reply);
        // The member is reused because the write goes on after this method returns; the request
        // was copied out above.
        buffer_ = grpc::ByteBuffer(&slice, 1);
        StartWriteAndFinish(&buffer_, {}, grpc::Status::OK);
    }
    void OnDone() override { delete this; }

    std::string bytes() const {
        std::vector<grpc::Slice> slices;
        buffer_.Dump(&slices);
        std::string all;
        for (const grpc::Slice& slice : slices) all.append(reinterpret_cast<const char*>(slice.begin()), slice.size());
        return all;
    }

    RecordingServer& server_;
    grpc::GenericCallbackServerContext& context_;
    grpc::ByteBuffer buffer_;
};

class RecordingServer::Service : public grpc::CallbackGenericService {
  public:
    explicit Service(RecordingServer& server) : server_(server) {}
    grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
        // gRPC holds the bare pointer, and the reactor deletes itself in OnDone, the last call it
        // gets.
        return new Reactor(server_, *context);
    }

  private:
    RecordingServer& server_;
};

RecordingServer::RecordingServer(std::function<Answer(const Call&)> answer)
    : answer_(std::move(answer)), service_(std::make_unique<Service>(*this)) {
    grpc::ServerBuilder builder;
    // Port 0 lets the system pick a free one, which BuildAndStart writes to port_.
    builder.AddListeningPort("127.0.0.1:0", grpc::InsecureServerCredentials(), &port_);
    builder.RegisterCallbackGenericService(service_.get());
    server_ = builder.BuildAndStart();
}

RecordingServer::~RecordingServer() {
    // A deadline of now cancels calls still running instead of waiting for them to end by
    // themselves.
    server_->Shutdown(std::chrono::system_clock::now());
}
