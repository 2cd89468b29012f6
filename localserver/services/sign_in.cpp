#include <algorithm>

#include "localserver/players/accounts.h"
#include "localserver/players/network_accounts.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"
#include "protocol/account/sso.pb.h"

namespace localserver {
namespace {

constexpr size_t longest_device_id = 200;

/// "en_US" and "US" are both from "us". It chooses the flag that others see, so nothing else passes.
std::string countryOf(const std::string& locale) {
    std::string code = locale.size() < 2 ? "us" : locale.substr(locale.size() - 2);
    for (char& letter : code) letter = static_cast<char>(letter | 0x20);
    const bool letters = std::ranges::all_of(code, [](char letter) { return letter >= 'a' && letter <= 'z'; });
    return letters ? code : "us";
}

void issue(const World& world, Sso::TokenInfo& token, TokenKind kind, std::int64_t uid) {
    token.set_token(world.tokens.make(kind, uid, world.seconds()));
    token.set_valid_secs(Tokens::valid_seconds);
}

template <class Reply>
void issueAll(World& world, Reply& reply, std::int64_t uid) {
    issue(world, *reply.mutable_access_token(), TokenKind::access, uid);
    issue(world, *reply.mutable_refresh_token(), TokenKind::refresh, uid);
    reply.mutable_tcp_token()->set_token(makeSessionToken(world, uid));
    reply.mutable_tcp_token()->set_valid_secs(Tokens::valid_seconds);
}

RetCode signIn(World& world, std::int64_t, const Sso::SignInRequest& request, Sso::SignInResponse& reply) {
    const Sso::TerminalInfo& device = request.terminal_info();
    if (request.login_method() != Sso::LmtGuest) return CommonRsp::OpNotPermitted;
    if (device.did().empty() || device.did().size() > longest_device_id) return CommonRsp::RequestReject;
    const std::int64_t uid = accountOf(world, device.did(), countryOf(device.country_code()));
    reply.set_uid(uid);
    issueAll(world, reply, uid);
    *reply.mutable_user_info() = userOf(world, uid).value();
    reply.set_has_profile(true);
    const auto method = world.database.run("SELECT login_method FROM accounts WHERE uid = ?", uid);
    reply.set_login_method(static_cast<Sso::LoginMethodType>(method.at(0).number(0)));
    return CommonRsp::Success;
}

RetCode renewToken(World& world, std::int64_t, const Sso::RenewTokenRequest& request, Sso::RenewTokenResponse& reply) {
    if (!world.tokens.valid(request.refresh_token(), TokenKind::refresh, request.uid(), world.seconds()))
        return CommonRsp::TokenInvalid;
    issueAll(world, reply, request.uid());
    return CommonRsp::Success;
}

/// One account of each network for a player; the first one brings him a present. Whoever comes with an account that
/// belongs to another player already goes on as that player, on this device.
RetCode bindAccount(World& world, std::int64_t uid, const Sso::BindAccountReq& request, Sso::BindAccountRsp& reply) {
    const std::string& device = request.terminal_info().did();
    const auto account = accountWith(world, request.token());
    if (!account || account->network != request.login_method()) return CommonRsp::TokenInvalid;
    if (account->uid != 0 && account->uid != uid) {
        world.database.run("UPDATE devices SET uid = ? WHERE device = ? AND uid = ?", account->uid, device, uid);
        if (world.database.changes() == 0) return CommonRsp::RequestReject;
        reply.set_migration(1);
        return CommonRsp::Success;
    }
    if (tiedAccounts(world, uid, account->network) > 0) return CommonRsp::CommonErrorAccountAlreadyBound;
    const bool first = tiedAccounts(world, uid) == 0;
    tie(world, *account, uid);
    if (first) reward(world, uid, world.tables.define(11005), *reply.mutable_reward_list());
    return CommonRsp::Success;
}

/// Clients ask when the picture on their card can't be loaded.
RetCode userAvatarUpdate(World& world, std::int64_t uid, const Sso::UserAvatarUpdateReq& request,
                         Sso::UserAvatarUpdateRsp& reply) {
    const auto account = accountWith(world, request.token());
    if (!account || account->uid != uid) return CommonRsp::TokenInvalid;
    world.database.run("UPDATE accounts SET avatar = ? WHERE uid = ?", account->picture, uid);
    reply.set_avatar(account->picture);
    return CommonRsp::Success;
}

}  // namespace

void addSignIn(Rpcs& rpcs) {
    rpcs.service("sso.SsoService")
        .open("SignIn", signIn)
        .open("RenewToken", renewToken)
        .add("BindAccount", bindAccount)
        .add("UserAvatarUpdate", userAvatarUpdate);
}

}  // namespace localserver
