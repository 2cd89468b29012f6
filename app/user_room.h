#pragma once

#include <functional>

#include "engine/base/key.h"

namespace RoomCommon {
class RoomSession;
}
namespace Tessel {
class GetUserRoomInfoResp;
}

/// Whether there is a reply, and it says more than that too many ask.
bool tellsUserRoom(const Tessel::GetUserRoomInfoResp* reply);

/// Asks the server for the match that the user is in, until it tells. Gives none when he is in none, and nothing when
/// `asker` has asked again meanwhile, or when his match is another one than at the time of the question.
void askForUserRoom(const engine::Key& asker, std::function<void(const RoomCommon::RoomSession* session)> known);
