#pragma once

#include "localserver/players/items.h"
#include "protocol/economy/props.pb.h"

namespace localserver {

/// An entry of a player's backpack. Its own number is that of its item.
Props::PersonalPkgBase packageOf(World& world, std::int64_t uid, int item);

}  // namespace localserver
