#pragma once

#include <vector>

/// How the tiles of a board may share its colours: material for whoever balances them.
struct test_all7x7 {
    using Split = std::vector<int>;

    /// All ways to share a total among so many parts, the largest first.
    static std::vector<Split> check_countn(int total, int most, int least, int parts);
    /// Writes those of a whole board into the log, and returns how many there are.
    static std::size_t Test();
};
