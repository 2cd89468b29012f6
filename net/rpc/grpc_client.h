#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "net/rpc/locked.h"

namespace google::protobuf {
class Message;
}
namespace grpc {
class Channel;
}

/// The client's one door to the lobby server: the channel, what every call says about its caller, and the way of a call
/// to the worker and back. Calls run one after the other. Main thread only, but for the head's values.
class GrpcClient {
  public:
    using Message = std::shared_ptr<google::protobuf::Message>;

    /// Where the server's "endpoint" configuration says that the lobby server is.
    static inline std::string IP;
    static inline int Port = 0;
    /// Where the start-up asks for that configuration.
    static inline std::string def_IP;
    static inline int def_Port = 443;
    static inline std::string pay_host;

    static std::string URL();
    static std::string def_URL();

    struct Channel {
        std::shared_ptr<grpc::Channel> channel;
        /// The channel itself cannot tell.
        std::string target;
    };
    static inline Channel grpcChannel;

    /// A call takes these when the worker starts it, not when it was asked for.
    static inline Locked<std::string> head_region, head_os, head_tz{"8"}, head_did, head_lang, head_token,
        head_appsflyerid, head_version, head_pkg, head_idfa;
    static inline Locked<std::int64_t> head_uid;
    /// Names in lower case and values in printable ASCII: with anything else the library ends the process.
    static std::vector<std::pair<std::string, std::string>> grpcHead();

    /// Opens the channel on the start-up gateway: plain for a numeric address, TLS for a name.
    static void Init();
    /// Calls from now on go to `target`; those already queued keep their channel.
    static void openChannel(const std::string& target, bool tls);

    /// `action` runs on the worker and returns the reply or none; `result` gets that in a later frame. What the result
    /// throws is logged and costs nobody else his reply.
    static void Add(std::function<Message()> action, std::function<void(const Message&)> result);

  private:
    struct grpc_req {
        std::function<Message()> action;
        std::function<void(const Message&)> result;
        Message message;
    };

    static void thread_update();
    static void check_finish();

    static inline Locked<std::vector<grpc_req>> grpc_queue, grpc_finish;
};
