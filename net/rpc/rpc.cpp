#include "net/rpc/rpc.h"

#include <google/protobuf/message.h>
#include <grpcpp/channel.h>
#include <grpcpp/client_context.h>
#include <grpcpp/impl/client_unary_call.h>
#include <grpcpp/impl/codegen/proto_utils.h>
#include <grpcpp/impl/rpc_method.h>

#include <chrono>

#include "core/tools/loger.h"
#include "net/rpc/grpc_client_thread.h"
#include "net/socket/message_log.h"

namespace {

using google::protobuf::Message;
using google::protobuf::MessageLite;

/// A server that stays silent would hold up every call behind this one.
constexpr std::chrono::seconds patience(30);
/// A lost connection is restored only while somebody waits for it; calls alone would fail without waiting.
constexpr std::chrono::seconds connectPatience(1);

/// Blocks until the reply has come or the call has failed.
grpc::Status callNow(const std::shared_ptr<grpc::Channel>& channel, const std::string& path, const Message& request,
                     Message& reply) {
    if (!channel) return {grpc::StatusCode::UNAVAILABLE, "there is no channel yet"};
    channel->WaitForConnected(std::chrono::system_clock::now() + connectPatience);
    grpc::ClientContext context;
    context.set_deadline(std::chrono::system_clock::now() + patience);
    for (const auto& [name, value] : GrpcClient::grpcHead()) context.AddMetadata(name, value);
    const std::stop_callback cancel(GrpcClientThread::instance().stopping(), [&] { context.TryCancel(); });

    // The way in which the generated stubs call.
    const grpc::internal::RpcMethod method(path.c_str(), grpc::internal::RpcMethod::NORMAL_RPC);
    return grpc::internal::BlockingUnaryCall<MessageLite, MessageLite>(channel.get(), method, &context, request,
                                                                       &reply);
}

}  // namespace

void callService(const RpcService& service, const char* name, std::shared_ptr<const Message> request,
                 GrpcClient::Message reply, std::function<void(const GrpcClient::Message&)> result) {
    const std::string tag = std::string(service.tag) + "." + name;
    const std::string path = std::string("/") + service.name + "/" + name;
    logMessage("[GRPC] " + GrpcClient::grpcChannel.target + " >>>>>> " + tag, request.get());
    GrpcClient::Add(
        [=, channel = GrpcClient::grpcChannel.channel]() -> GrpcClient::Message {
            const grpc::Status status = callNow(channel, path, *request, *reply);
            if (!status.ok()) {
                Loger::Error(tag + " failed with status " + std::to_string(status.error_code()) + ": " +
                             status.error_message());
                return nullptr;
            }
            // A reply that is sent back later must not carry what this client doesn't know.
            reply->DiscardUnknownFields();
            return reply;
        },
        [tag, result = std::move(result)](const GrpcClient::Message& answer) {
            logMessage("[GRPC] <<<<<< " + tag, answer.get());
            result(answer);
        });
}
