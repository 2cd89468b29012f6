/*
 * Turns the chat list and the conversations into JSON for the device and back. Writing a
 * conversation extends the text of the last time by the new messages, which works only while that
 * text matches the message list in order and content. Reading hands this text back to the
 * conversation when its form allows it, so extending goes on after a restart.
 */
#include "social/models/chat_records.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "account/user_part.h"
#include "core/tools/loger.h"
#include "protocol/social/msg.pb.h"

namespace {

using nlohmann::json;

/// Around the messages of a conversation.
std::string startOf(std::int64_t uid) {
    // Doubled braces are single ones in the result: uid 7 gives {"UID":7,"MsgList":[ and End
    // closes both.
    return fmt::format(R"({{"UID":{},"MsgList":[)", uid);
}
constexpr std::string_view End = "]}";

void append(std::string& text, const EventInformData& message) {
    // Going through json puts the quotes and escapes in place. Invalid UTF-8 is replaced, since
    // dump would otherwise throw. Absent content becomes a bare null, which differs from an empty
    // text.
    const std::string content =
        message.content ? json(*message.content).dump(-1, ' ', false, json::error_handler_t::replace) : "null";
    fmt::format_to(std::back_inserter(text),
                   R"({{"senduid":{},"receiveuid":{},"id":{},"time":{},"contenttype":{},"content":{}}})",
                   message.senduid, message.receiveuid, message.id, message.time, message.contenttype, content);
}

// A missing member or a wrong type throws a json exception, which readWhole catches; one bad
// message thus makes the whole conversation unreadable.
ChatMessage readMessage(const json& entry) {
    const auto message = std::make_shared<EventInformData>();
    entry.at("senduid").get_to(message->senduid);
    entry.at("receiveuid").get_to(message->receiveuid);
    entry.at("id").get_to(message->id);
    entry.at("time").get_to(message->time);
    entry.at("contenttype").get_to(message->contenttype);
    if (const json& content = entry.at("content"); !content.is_null()) message->content = content.get<std::string>();
    return message;
}

// Parsing and reading share one try block, so bad syntax and bad structure both end in a log entry
// and no result. Exceptions other than those of json pass through.
template <class Result, class Read>
std::optional<Result> readWhole(const std::string& text, Read read) {
    try {
        return read(json::parse(text));
    } catch (const json::exception& error) {
        Loger::Error(std::string("a stored chat cannot be read: ") + error.what());
        return std::nullopt;
    }
}

}  // namespace

bool EventInformData::isOwn() const {
    return senduid == UserPart::Uid;
}

// An own plain text gives "rightchat", one from the other player "leftchat".
std::string EventInformData::GetType() const {
    const std::string side = isOwn() ? "right" : "left";
    switch (contenttype) {
        case Proto::Msg::PlainText:
            return side + "chat";
        case Proto::Msg::InviteRoom:
            return side + "invite";
        case Proto::Msg::SendPkgGift:
            return side + "prop";
        default:
            return side;
    }
}

std::string storedText(const ChatInfoList& list) {
    // With its names in this order, as all versions of the game write them.
    nlohmann::ordered_json stored = {{"UID", list.UID}, {"UserList", nlohmann::ordered_json::array()}};
    for (const ChatUser& user : list.UserList)
        stored["UserList"].push_back({{"UID", user.UID}, {"unreadnumber", user.unreadnumber}});
    return stored.dump();
}

// With two of three messages written, the closing "]}" is cut off, a comma and the third message
// are added, and the end is put back. The returned reference points into the conversation and
// holds only until it is next changed.
const std::string& storedText(EventInform& conversation) {
    auto& [text, count] = conversation.written;
    // An empty text must go with a count of 0, so both are reset together; otherwise the first
    // messages would be missing.
    if (text.empty()) text = startOf(conversation.UID).append(End);
    text.resize(text.size() - End.size());
    for (; count < conversation.MsgList.size(); ++count) {
        if (count > 0) text += ',';
        append(text, *conversation.MsgList[count]);
    }
    return text.append(End);
}

std::optional<ChatInfoList> readChatList(const std::string& text) {
    return readWhole<ChatInfoList>(text, [](const json& stored) {
        ChatInfoList list{.UID = stored.at("UID").get<std::int64_t>(), .UserList = {}};
        for (const json& user : stored.at("UserList"))
            list.UserList.push_back({user.at("UID").get<std::int64_t>(), user.at("unreadnumber").get<int>()});
        return list;
    });
}

std::optional<EventInform> readConversation(const std::string& text) {
    return readWhole<EventInform>(text, [&text](const json& stored) {
        EventInform conversation;
        conversation.UID = stored.at("UID").get<std::int64_t>();
        for (const json& message : stored.at("MsgList")) conversation.MsgList.push_back(readMessage(message));
        // The text is adopted only when it starts and ends exactly as it is written here, because
        // extending cuts off a fixed number of characters. With other spacing or order, written
        // stays empty and the next saving writes everything.
        if (text.starts_with(startOf(conversation.UID)) && text.ends_with(End))
            conversation.written = {text, conversation.MsgList.size()};
        return conversation;
    });
}
