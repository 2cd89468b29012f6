#pragma once

#include <functional>
#include <memory>

#include "net/rpc/grpc_client.h"

struct RpcService {
    /// As the server has registered it.
    const char* name;
    /// Its messages' namespace, for the log.
    const char* tag;
};

/// One call of a service, used like a function: the callback gets the reply in a later frame, or none when the call
/// failed, for whatever reason. A reply may be kept; parts of it too, through shared_ptr's aliasing constructor.
template <class Request, class Reply>
struct Rpc {
    using Callback = std::function<void(const std::shared_ptr<Reply>& reply)>;

    void operator()(Request request, Callback callback = {}) const;

    const RpcService& service;
    const char* name;
};

/// What all calls share, whatever their types: fills `reply`, or gives none to `result`.
void callService(const RpcService& service, const char* name, std::shared_ptr<const google::protobuf::Message> request,
                 GrpcClient::Message reply, std::function<void(const GrpcClient::Message&)> result);

template <class Request, class Reply>
void Rpc<Request, Reply>::operator()(Request request, Callback callback) const {
    callService(service, name, std::make_shared<const Request>(std::move(request)), std::make_shared<Reply>(),
                [callback = std::move(callback)](const GrpcClient::Message& reply) {
                    if (callback) callback(std::static_pointer_cast<Reply>(reply));
                });
}
