#pragma once

#include <functional>

namespace RoomCommon {
class RoomSession;
}

/// Asks the server for the match that the user is in. `session` is none when he is in none, or when nobody answered.
void askForUserRoom(std::function<void(bool answered, const RoomCommon::RoomSession* session)> known);
