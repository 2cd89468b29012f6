/*
 * Asks the server afresh for balances, props, pieces, spins and looks, starting all the requests
 * without waiting for one another.
 */
#include "economy/owned/read_again.h"

#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "economy/owned/economy_link.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"

using nyFramework::ny_update;

void readBalancesAgain() {
    constexpr const char* Key = "readBalancesAgain";
    UserPart::RefreshUserInfo([](bool told) {
        // Drops a retry still waiting under this key, so an answer leaves at most one.
        ny_update::ClearLater(Key);
        if (!told) ny_update::doLater(Key, readBalancesAgain, 2);
    });
}

void readOwnedAgain() {
    readBalancesAgain();
    PropPart::ins().reload();
    PackagePart::ins().reload();
    EconomyLink::instance().readSpins();
    EconomyLink::instance().readLooks();
}
