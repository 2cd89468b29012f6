#pragma once

#include "localserver/base/world.h"

namespace localserver {

/// By which a player invites others.
std::string invitationCodeOf(std::int64_t uid);
/// 0 for what is no player's code.
std::int64_t inviterWith(World& world, const std::string& code);

}  // namespace localserver
