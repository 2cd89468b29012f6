#pragma once

#include <vector>

#include "localserver/base/world.h"

namespace localserver {

struct Hall;

/// Robots who come when a friend invites them to a duel, and stay for the next one.
class RobotGuests {
  public:
    explicit RobotGuests(World& world) : world_(world) {}

    /// He comes after a moment, unless he is busy elsewhere.
    RetCode invite(const Hall& hall, std::int64_t robot);
    void tick();

  private:
    struct Guest {
        std::int64_t uid;
        std::string room;
        std::int64_t comes;  // in milliseconds of the server's clock
        bool inside = false;
    };

    /// These two say whether he is still to be thought of.
    bool comeIn(Guest& guest);
    bool playOn(const Guest& guest);

    World& world_;
    std::vector<Guest> guests_;
};

}  // namespace localserver
