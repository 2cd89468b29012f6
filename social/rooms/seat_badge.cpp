/*
 * Writes a player's seat number, as VoiceChatPart knows it, on his cell, and hides the whole
 * "number" child when he has no seat.
 */
#include "social/rooms/seat_badge.h"

#include "engine/elements/text.h"
#include "social/models/voice_chat_part.h"

void showSeatBadge(engine::Node& cell, std::int64_t uid) {
    const std::optional<int> seat = VoiceChatPart::ins().seatNumber(uid);
    cell.at("number").setActive(seat.has_value());
    if (seat) cell.at("number/Text").need<engine::Text>().setText(std::to_string(*seat));
}
