#pragma once

#include <functional>
#include <memory>

#include "account/account_link.h"
#include "match/rooms/room_part.h"

/// A player can leave the screen of his room without leaving the room, and then he can't go into another one. This
/// takes him back to where he is: voice, data and screen. Runs `otherwise` when he is in no room, or in none any more,
/// and `returned` when he is back.
void returnToHeldRoomOr(
    std::function<void()> otherwise, std::function<void()> returned = [] {});

/// A room has not let the player in, or could not be made. When the answer to his last try was lost, he is in one of
/// which only the server knows, and this takes him there; otherwise he is told why. `finish` gets whether he is in a
/// room of the kind that he wanted.
template <class Reply>
void notLetIn(const std::shared_ptr<Reply>& refusal, Common::GamePlayType wanted,
              std::function<void(bool inside)> finish) {
    const auto stay = [refusal, finish] {
        toastFailure(refusal);
        finish(false);
    };
    if (!refusal) return stay();
    RoomPart::ins().CheckInRoom([=](const auto&) {
        returnToHeldRoomOr(stay, [wanted, finish] { finish(RoomPart::ins().RoomType() == wanted); });
    });
}
