#pragma once

#include <functional>

namespace RoomCommon {
class RoomSession;
}

/// Asks the server for the match that the user is in, until it tells. Gives none when he is in none, and nothing when
/// the question has been asked again meanwhile.
void askForUserRoom(std::function<void(const RoomCommon::RoomSession* session)> known);
