#pragma once

#include "localserver/base/world.h"

namespace localserver {

/// When something ends that lasts for ever.
constexpr std::int64_t never = -1;

/// Gives an item for so many seconds from now. Whoever owns it already keeps it as he has it.
void lendItem(World& world, std::int64_t uid, std::int64_t item, std::int64_t seconds);
/// An owned item goes back in that second.
void endItem(World& world, std::int64_t uid, std::int64_t item, std::int64_t second);
/// The second in which an item goes back.
std::int64_t endOf(World& world, std::int64_t uid, std::int64_t item);

/// What has become of a request for money, as its player reads it.
enum class Payout { applied = 0, failed = 3, issued = 4 };
constexpr std::int64_t payout_seconds = 60;

/// Brings about what has become due: lent things go back, and nobody wears them any more; requests for money end.
void settleWhatIsDue(World& world);

}  // namespace localserver
