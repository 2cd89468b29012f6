#pragma once

/// Reads the balances until the server tells them.
void readBalancesAgain();
/// The same for all that the player owns.
void readOwnedAgain();
