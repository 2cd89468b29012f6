/*
 * Turns a chat message from the server into the record that the conversation keeps. contentOf
 * reduces the content to the one string that its kind needs, and recordOf joins it with sender,
 * receiver, id and time. Whatever contentOf throws ends in recordOf, so a malformed message is
 * logged and costs nothing but itself.
 */
#include "social/models/received_message.h"

#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>
#include <string>

#include "core/tools/loger.h"

namespace {

/// Throws when the message is not of the form that its kind has.
std::optional<std::string> contentOf(const Proto::Msg::Msg& message) {
    switch (message.content_type()) {
        case Proto::Msg::PlainText:
            return message.content();
        case Proto::Msg::InviteRoom:
            // A missing key throws, and so does a room_id that is a number: "77" in quotes gives
            // 77, a bare 77 is refused.
            return nlohmann::json::parse(message.content()).at("room_id").get<std::string>();
        case Proto::Msg::SendPkgGift: {
            const nlohmann::json kind = nlohmann::json::parse(message.content()).at("pkg_content").at("kind");
            // The conversion below would quietly cut 2105.5 down to 2105, so a fraction has to be
            // refused first.
            if (!kind.is_number_integer()) throw std::runtime_error("the piece has no number");
            return std::to_string(kind.get<std::int64_t>());
        }
        default:
            // Other kinds are still recorded, just without content.
            return std::nullopt;
    }
}

}  // namespace

ChatMessage recordOf(const Proto::Msg::Msg& message) {
    if (message.content().empty()) return nullptr;
    try {
        return std::make_shared<EventInformData>(EventInformData{.senduid = message.from_uin(),
                                                                 .receiveuid = message.to_uin(),
                                                                 .id = message.id(),
                                                                 .time = static_cast<std::int64_t>(message.timestamp()),
                                                                 .contenttype = message.content_type(),
                                                                 .content = contentOf(message)});
    } catch (const std::exception& error) {
        Loger::Error("message " + std::to_string(message.id()) + " is left out: " + error.what());
        return nullptr;
    }
}
