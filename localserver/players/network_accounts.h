#pragma once

#include <optional>

#include "localserver/base/world.h"
#include "protocol/account/sso.pb.h"

namespace localserver {

/// Somebody's account in a social network. There is none on this machine, so this server keeps them: whoever tells a
/// name there has it.
struct NetworkAccount {
    std::int64_t id;
    Sso::LoginMethodType network;
    std::string name, picture;
    int gender;
    /// The player that it is tied to; 0 for none.
    std::int64_t uid;
};

bool isNetwork(Sso::LoginMethodType method);

/// Made at the first log-in. None for what is no name.
std::optional<NetworkAccount> logInTo(World& world, Sso::LoginMethodType network, const std::string& name);
/// A log-in proves itself by this.
std::string tokenOf(const World& world, const NetworkAccount& account);
std::optional<NetworkAccount> accountWith(World& world, const std::string& token);

/// Ties it to a player and puts its picture on his card.
void tie(World& world, const NetworkAccount& account, std::int64_t uid);
/// How many accounts of that network a player has; of all networks for `LmtUnkonwn`.
std::int64_t tiedAccounts(World& world, std::int64_t uid, Sso::LoginMethodType network = Sso::LmtUnkonwn);

}  // namespace localserver
