#pragma once

#include <functional>
#include <map>
#include <stdexcept>

#include "localserver/base/world.h"

namespace localserver {

/// All calls that the lobby answers, by path. A function answers one: it fills the reply and returns the result code,
/// and what it wrote to the database stays only when that is Success.
class Rpcs {
  public:
    struct Rpc {
        bool open;  // may be called without having signed in
        const google::protobuf::Descriptor* request;
        const google::protobuf::Descriptor* reply;
        /// Throws std::invalid_argument when the bytes are no request.
        std::function<RetCode(World&, std::int64_t uid, const std::string& request, std::string& reply)> run;
    };

    template <class Request, class Reply>
    using Answer = RetCode (*)(World&, std::int64_t uid, const Request&, Reply&);

    /// Adds calls of one service: `rpcs.service("sso.SsoService").open("SignIn", signIn).add(...)`.
    class Service {
      public:
        Service(Rpcs& rpcs, std::string name) : rpcs_(rpcs), name_(std::move(name)) {}

        template <class Request, class Reply>
        Service& add(const char* rpc, Answer<Request, Reply> answer) {
            return put(rpc, answer, false);
        }
        template <class Request, class Reply>
        Service& open(const char* rpc, Answer<Request, Reply> answer) {
            return put(rpc, answer, true);
        }

      private:
        template <class Request, class Reply>
        Service& put(const char* rpc, Answer<Request, Reply> answer, bool open) {
            const auto run = [answer](World& world, std::int64_t uid, const std::string& bytes, std::string& result) {
                Request request;
                if (!request.ParseFromString(bytes)) throw std::invalid_argument("no " + request.GetTypeName());
                Reply reply;
                const RetCode code = answer(world, uid, request, reply);
                setHead(reply, code);
                reply.SerializeToString(&result);
                return code;
            };
            rpcs_.all_["/" + name_ + "/" + rpc] = {open, Request::descriptor(), Reply::descriptor(), run};
            return *this;
        }

        template <class Reply>
        static void setHead(Reply& reply, RetCode code) {
            CommonRsp::RspHead* head = nullptr;
            if constexpr (requires { reply.mutable_resp_head(); }) head = reply.mutable_resp_head();
            if constexpr (requires { reply.mutable_rsp_head(); }) head = reply.mutable_rsp_head();
            if (!head) {
                // A few replies have none, and then any reply counts as a success.
                if (code) throw std::invalid_argument(CommonRsp::RetCode_Name(code));
                return;
            }
            head->set_code(code);
            if (code) head->set_desc(CommonRsp::RetCode_Name(code));
        }

        Rpcs& rpcs_;
        std::string name_;
    };

    Service service(std::string name) { return Service(*this, std::move(name)); }

    const std::map<std::string, Rpc>& all() const { return all_; }

  private:
    std::map<std::string, Rpc> all_;
};

}  // namespace localserver
