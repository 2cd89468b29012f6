#pragma once

#include <string>

#include "protocol/common/common.pb.h"

/// What a server has granted, in its order.
using RewardList = google::protobuf::RepeatedPtrField<Common::RewardItem>;

/// What an item is, as table 00_All calls it: "prop", "avatarframe", "currency" and so on; "" for what it doesn't name.
std::string itemType(std::int64_t id);

/// How many of an item a named constant grants, which says "6_50" for fifty of item 6.
int countGranted(int define);
