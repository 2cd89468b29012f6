#pragma once

#include <functional>

/// What the lobby asks of modules that it does not know. They fill in their part; until then nothing happens.
struct LobbyLink {
    static LobbyLink& instance() {
        static LobbyLink link;
        return link;
    }

    /// Opens a room for duels with friends.
    std::function<void()> BuildRoom = [] {};
    /// Somebody has written to the player, who has not seen it yet.
    std::function<bool()> GetHaveNReadMessage = [] { return false; };
};
