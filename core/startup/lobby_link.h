#pragma once

#include <functional>

/// What the lobby does for rooms that it does not know when it has been set up. They fill in their part; until then it
/// does nothing.
struct LobbyLink {
    static LobbyLink& instance() {
        static LobbyLink link;
        return link;
    }

    /// Brings the player back into the room that he was invited to.
    std::function<void()> ReturnRoom = [] {};
    /// Somebody has written to the player, who has not seen it yet.
    std::function<bool()> GetHaveNReadMessage = [] { return false; };
};
