#include <algorithm>

#include "localserver/players/accounts.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"
#include "protocol/account/sso.pb.h"

namespace localserver {
namespace {

constexpr size_t longest_device_id = 200, longest_token = 4000;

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
void issueAll(const World& world, Reply& reply, std::int64_t uid) {
    issue(world, *reply.mutable_access_token(), TokenKind::access, uid);
    issue(world, *reply.mutable_refresh_token(), TokenKind::refresh, uid);
    issue(world, *reply.mutable_tcp_token(), TokenKind::socket, uid);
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

void signInAs(World& world, const std::string& device, std::int64_t uid) {
    world.database.run("INSERT OR REPLACE INTO devices (device, uid) VALUES (?, ?)", device, uid);
}

/// There is no social network on this machine: a token counts as the name of somebody's account there. It would open
/// that account, so the database doesn't know it by its text.
std::string socialAccountOf(const World& world, const std::string& token) {
    return world.tokens.seal("social account " + token);
}

/// Whoever comes with a social account that belongs to a player already goes on as that player.
RetCode bindAccount(World& world, std::int64_t uid, const Sso::BindAccountReq& request, Sso::BindAccountRsp& reply) {
    const Sso::LoginMethodType method = request.login_method();
    const std::string& device = request.terminal_info().did();
    if (method != Sso::LmtFacebook && method != Sso::LmtGoogle) return CommonRsp::OpNotPermitted;
    if (request.token().empty() || request.token().size() > longest_token) return CommonRsp::TokenInvalid;
    if (device.empty() || device.size() > longest_device_id) return CommonRsp::RequestReject;
    const std::string account = socialAccountOf(world, request.token());
    const auto bound =
        world.database.run("SELECT uid FROM social_accounts WHERE method = ? AND token = ?", method, account);
    if (!bound.empty() && bound[0].number(0) != uid) {
        signInAs(world, device, bound[0].number(0));
        reply.set_migration(1);
        return CommonRsp::Success;
    }
    if (!world.database.run("SELECT 1 FROM social_accounts WHERE uid = ?", uid).empty())
        return CommonRsp::CommonErrorAccountAlreadyBound;
    world.database.run("INSERT INTO social_accounts (method, token, uid) VALUES (?, ?, ?)", method, account, uid);
    world.database.run("UPDATE accounts SET login_method = ? WHERE uid = ?", method, uid);
    reward(world, uid, world.tables.define(11005), *reply.mutable_reward_list());
    return CommonRsp::Success;
}

/// Clients ask when the picture on their card can't be loaded. The social accounts of this machine have none, so a card
/// whose address leads nowhere loses it.
RetCode userAvatarUpdate(World& world, std::int64_t uid, const Sso::UserAvatarUpdateReq& request,
                         Sso::UserAvatarUpdateRsp&) {
    const std::string account = socialAccountOf(world, request.token());
    if (world.database.run("SELECT 1 FROM social_accounts WHERE token = ? AND uid = ?", account, uid).empty())
        return CommonRsp::TokenInvalid;
    world.database.run("UPDATE accounts SET avatar = '' WHERE uid = ?", uid);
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
