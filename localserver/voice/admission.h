#pragma once

#include "localserver/base/world.h"
#include "protocol/social/voice.pb.h"

namespace localserver {

/// Whether it is the player who says so, and he belongs to the room: a member of a hall room, or a player of a match,
/// who may still look at its result.
bool mayTalk(World& world, const Voice::Login& login);

}  // namespace localserver
