#pragma once

#include <cstdint>
#include <string>

namespace localserver {

/// The voice channels of the rooms, as the game uses them.
class Voices {
  public:
    virtual ~Voices() = default;

    /// A notice about a member: all others in the room hear it.
    virtual void tell(const std::string& room, std::int64_t uid, const std::string& text) = 0;
    /// Somebody who needs no connection to be there.
    virtual void seat(const std::string& room, std::int64_t uid, const std::string& name) = 0;
    /// He is no member any more.
    virtual void remove(const std::string& room, std::int64_t uid) = 0;
};

}  // namespace localserver
