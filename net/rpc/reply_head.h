#pragma once

#include <memory>

#include "protocol/common/common_rsp.pb.h"

/// What a reply without a head counts as: the calls differ in that.
enum class NoHead { IsSuccess, IsFailure };

/// A reply's result code, 0 for success and -1 for a missing head that counts as failure.
template <class Reply>
int codeOf(const Reply& reply, NoHead absent) {
    const auto code = [&](bool present, const auto& head) {
        if (present) return static_cast<int>(head.code());
        return absent == NoHead::IsSuccess ? 0 : -1;
    };
    if constexpr (requires { reply.resp_head(); })
        return code(reply.has_resp_head(), reply.resp_head());
    else
        return code(reply.has_rsp_head(), reply.rsp_head());
}

/// No reply is never a success.
template <class Reply>
bool succeeded(const std::shared_ptr<Reply>& reply, NoHead absent) {
    return reply && codeOf(*reply, absent) == 0;
}

/// Nobody has answered, or only that too many ask: the same question may be asked again later.
template <class Reply>
bool unanswered(const std::shared_ptr<Reply>& reply) {
    const int code = reply ? codeOf(*reply, NoHead::IsFailure) : -1;
    return code < 0 || code == CommonRsp::CommonErrorRateLimit;
}

/// Nobody has answered a call, or only with a reply without a head: the server may have done it all the same.
template <class Reply>
bool isUnknown(const std::shared_ptr<Reply>& reply) {
    constexpr int Headless = -1;
    return !reply || codeOf(*reply, NoHead::IsFailure) == Headless;
}

/// What may count as an answer to a question that is asked again until there is one.
inline constexpr auto IsAnswer = [](const auto& reply) { return !unanswered(reply); };
inline constexpr auto succeeded(NoHead absent) {
    return [absent](const auto& reply) { return succeeded(reply, absent); };
}
