/*
 * Finds a tier by walking the whole table; the last row reached wins, so rows must be sorted by
 * rising `Exp`.
 */
#include "localserver/players/tiers.h"

#include <nlohmann/json.hpp>

namespace localserver {

const Tables::Json& tierOf(const World& world, int exp) {
    const Tables::Json& tiers = world.tables.rows("02_Segment");
    // Experience below every threshold still gets the first row.
    const Tables::Json* reached = &tiers.at(0);
    for (const Tables::Json& tier : tiers)
        if (tier.at("Exp").get<int>() <= exp) reached = &tier;
    return *reached;
}

}  // namespace localserver
