#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/sso.pb.h"

struct GClientSso {
    static constexpr RpcService service{"sso.SsoService", "Sso"};

    static constexpr Rpc<Sso::SignInRequest, Sso::SignInResponse> SignIn{service, "SignIn"};
    static constexpr Rpc<Sso::RenewTokenRequest, Sso::RenewTokenResponse> RenewToken{service, "RenewToken"};
    static constexpr Rpc<Sso::BindAccountReq, Sso::BindAccountRsp> BindAccount{service, "BindAccount"};
    static constexpr Rpc<Sso::UserAvatarUpdateReq, Sso::UserAvatarUpdateRsp> UserAvatarUpdate{service,
                                                                                              "UserAvatarUpdate"};
    static constexpr Rpc<Sso::RemoveAccountReq, Sso::RemoveAccountRsp> RemoveAccount{service, "RemoveAccount"};
};
