#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace RoomCommon {
class RoomSession;
}

/// What the game-server session needs of the modules above, which fill this in.
struct SessionLink {
    static SessionLink& instance() {
        static SessionLink link;
        return link;
    }

    struct User {
        std::int64_t uid = 0;
        std::string tcpToken, accessToken;
    };
    /// As the last sign-in left it.
    User user;
    /// Signs in again, which renews the tokens; tells whether it succeeded.
    std::function<void(std::function<void(bool)> finish)> SignIn = [](const auto& finish) { finish(false); };
    /// The game-server room that the player is in, or none.
    std::function<std::shared_ptr<const RoomCommon::RoomSession>()> room = [] { return nullptr; };
};
