#pragma once

#include <functional>

/// What the lobby does for rooms that it does not know when it has been set up. They fill in their part; until then it
/// does nothing.
struct LobbyLink {
    static LobbyLink& instance() {
        static LobbyLink link;
        return link;
    }

    /// The play type of the hall room in which the player sits; 0 while he sits in none.
    std::function<int()> RoomType = [] { return 0; };
    /// Brings him back into his room for a ranked or a coin match, or into the one that he was invited to.
    std::function<void()> RefreshRoom = [] {}, ReturnRoom = [] {};
};
