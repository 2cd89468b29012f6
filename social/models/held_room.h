#pragma once

#include <functional>

/// A player can leave the screen of his room without leaving the room, and then he can't go into another one. This
/// takes him back to where he is: voice, data and screen. Runs `otherwise` when he is in no room, or in none any more,
/// and `returned` when he is back.
void returnToHeldRoomOr(
    std::function<void()> otherwise, std::function<void()> returned = [] {});
