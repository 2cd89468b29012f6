#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// A message of a private chat. The conversation and the rows that show it share it.
struct EventInformData {
    std::int64_t senduid = 0, receiveuid = 0;
    /// The server's number of a message that came; the player's own have -1, his invitations 0.
    std::int64_t id = 0;
    /// Of the server, in nanoseconds.
    std::int64_t time = 0;
    /// A Proto::Msg::MsgType.
    std::uint32_t contenttype = 0;
    /// The text, the room of an invitation or the piece that was given; other kinds have none.
    std::optional<std::string> content;

    bool isOwn() const;
    /// The side on which it is shown, and as what: "leftchat", "rightinvite", "leftprop"; only the side when nothing is
    /// shown of it.
    std::string GetType() const;
};
using ChatMessage = std::shared_ptr<EventInformData>;

/// Somebody the player has a conversation with.
struct ChatUser {
    std::int64_t UID = 0;
    int unreadnumber = 0;
};

/// All of them, the latest conversation first.
struct ChatInfoList {
    std::int64_t UID = 0;
    std::vector<ChatUser> UserList;
};

/// One conversation, the oldest message first.
struct EventInform {
    std::int64_t UID = 0;
    std::vector<ChatMessage> MsgList;

    /// How it was kept on the device when it had `count` messages: a long conversation is not put into words anew with
    /// each that comes. Whoever changes one of them, or their order, clears it.
    struct Written {
        std::string text;
        std::size_t count = 0;
    } written;
};

/// How they are kept on the device.
std::string storedText(const ChatInfoList& list);
const std::string& storedText(EventInform& conversation);
/// None when the text is damaged.
std::optional<ChatInfoList> readChatList(const std::string& text);
std::optional<EventInform> readConversation(const std::string& text);
