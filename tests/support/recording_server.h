/*
 * Runs a real gRPC server on a local port that takes calls to any method without generated code.
 * For each call the service makes a reactor, which reads one message, gathers path, metadata and
 * raw bytes into a Call, asks the test's function for an Answer, records the call and sends the
 * reply or the error. Reactors run on gRPC's threads while the test reads calls() from its own, so
 * the record sits in a Locked; the answer function has to do its own locking.
 */
#pragma once

#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/server.h>
#include <grpcpp/server_builder.h>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "net/rpc/locked.h"

/// A lobby server that keeps every call and answers as it is told.
class RecordingServer {
  public:
    struct Call {
        std::string path;
        std::multimap<std::string, std::string> head;
        std::string request;
    };
    struct Answer {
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
    // Declared before server_ and so destroyed after it, since the running server holds a plain
    // pointer to the service.
    std::unique_ptr<Service> service_;
    std::unique_ptr<grpc::Server> server_;
    int port_ = 0;
};

/// Lives for one call.
class RecordingServer::Reactor : public grpc::ServerGenericBidiReactor {
  public:
    Reactor(RecordingServer& server, grpc::GenericCallbackServerContext& context) : server_(server), context_(context) {
        StartRead(&buffer_);
    }

  private:
    void OnReadDone(bool ok) override {
        // A client that ends without sending a message comes here, and its call is not recorded.
        if (!ok) return Finish(grpc::Status::CANCELLED);
        Call call{context_.method(), {}, {}};
        for (const auto& [name, value] : context_.client_metadata())
            call.head.emplace(std::string(name.data(), name.size()), std::string(value.data(), value.size()));
        call.request = bytes();
        // First the answer: a test that sees the call may change what comes next.
        const Answer answer = server_.answer_(call);
        // Recorded before anything is sent back, so a client that has its reply finds its call in
        // calls().
        server_.calls_.change([&](auto& calls) { calls.push_back(call); });
        if (!answer.status.ok()) return Finish(answer.status);
        const grpc::Slice slice(answer.reply);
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
    // Reads and writes go on after the method that starts them returns, so the buffer has to live
    // as long as the reactor.
    grpc::ByteBuffer buffer_;
};

class RecordingServer::Service : public grpc::CallbackGenericService {
  public:
    explicit Service(RecordingServer& server) : server_(server) {}
    grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
        return new Reactor(server_, *context);
    }

  private:
    RecordingServer& server_;
};

inline RecordingServer::RecordingServer(std::function<Answer(const Call&)> answer)
    : answer_(std::move(answer)), service_(std::make_unique<Service>(*this)) {
    grpc::ServerBuilder builder;
    // Port 0 lets the system choose a free one, which BuildAndStart writes into port_.
    builder.AddListeningPort("127.0.0.1:0", grpc::InsecureServerCredentials(), &port_);
    builder.RegisterCallbackGenericService(service_.get());
    server_ = builder.BuildAndStart();
}

inline RecordingServer::~RecordingServer() {
    server_->Shutdown(std::chrono::system_clock::now());
}
