#pragma once

namespace Game {

/// The board's busy flag. Not a counter: whoever writes last is right.
struct test_logic {
    static inline bool is_checking = false;
};

}  // namespace Game
