#include <algorithm>

#include "localserver/services/services.h"
#include "protocol/match/tessel.pb.h"

namespace localserver {
namespace {

bool isApplication(const std::string& id) {
    return id.size() == 16 && std::ranges::all_of(id, [](char letter) {
               return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'f');
           });
}

/// With this a phone introduces its player to the payment service.
RetCode getPayAuth(World& world, std::int64_t uid, const Tessel::GetPayAuthReq& request, Tessel::GetPayAuthRsp& reply) {
    if (request.bid() != Tessel::Pay || !isApplication(request.appid())) return CommonRsp::RequestReject;
    reply.set_token(world.tokens.make(TokenKind::payment, uid, world.seconds()));
    reply.set_expire_time(world.seconds() + Tokens::valid_seconds);
    return CommonRsp::Success;
}

}  // namespace

void addPayments(Rpcs& rpcs) {
    rpcs.service("tessel.PayAuthService").add("GetPayAuth", getPayAuth);
}

}  // namespace localserver
