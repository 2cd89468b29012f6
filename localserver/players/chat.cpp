/*
 * Stores chat messages in the database and hands them out again as protocol messages. sendChat
 * writes a row, reads it back, trims the receiver's backlog and pushes the message to him, while
 * unreadOf reads the same table later in pages. Both build their messages with messageOf, so a
 * pushed message and one fetched later carry the same id, time and content.
 */
#include "localserver/players/chat.h"

#include "localserver/players/accounts.h"

namespace localserver {
namespace {

constexpr int most_unread = 1000;

// Reads the columns by position, so a query has to select id, sender, time, type and content in
// this order. When the sender has no card, nick and avatar stay unset.
Proto::Msg::Msg messageOf(World& world, std::int64_t to, const Database::Row& row) {
    Proto::Msg::Msg message;
    message.set_id(row.number(0));
    message.set_from_uin(row.number(1));
    message.set_to_uin(to);
    // In nanoseconds, like the clients' clock.
    message.set_timestamp(static_cast<std::uint64_t>(row.number(2)) * 1'000'000);
    message.set_talk_type(Proto::Msg::KC2Ctalk);
    message.set_content_type(static_cast<std::uint32_t>(row.number(3)));
    message.set_content(row.text(4));
    if (const auto card = cardOf(world, row.number(1))) {
        message.set_from_nick(card->nick_name());
        message.set_avatar(card->avatar());
    }
    return message;
}

}  // namespace

void sendChat(World& world, std::int64_t from, std::int64_t to, Proto::Msg::MsgType type, const std::string& content) {
    world.database.run("INSERT INTO messages (sender, receiver, time, type, content) VALUES (?, ?, ?, ?, ?)", from, to,
                       world.clock(), type, content);
    // Reads the new row back by its id, because messageOf needs the id and takes a row; no other
    // insert may come in between.
    const auto rows = world.database.run("SELECT id, sender, time, type, content FROM messages WHERE id = ?",
                                         world.database.lastId());
    // Offset 1000 from the newest is the 1001st message, and it goes together with all older ones.
    // With 1000 or fewer the inner query yields NULL, the comparison holds for no row, and nothing
    // is deleted.
    world.database.run(
        "DELETE FROM messages WHERE receiver = ?1 AND id <= "
        "(SELECT id FROM messages WHERE receiver = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
        to, most_unread);
    world.push(to, Common::KEventsNotify, messageOf(world, to, rows.at(0)));
}

std::int64_t countUnread(World& world, std::int64_t uid) {
    return world.database.run("SELECT count(*) FROM messages WHERE receiver = ?", uid).at(0).number(0);
}

std::vector<Proto::Msg::Msg> unreadOf(World& world, std::int64_t uid, Part part) {
    std::vector<Proto::Msg::Msg> messages;
    for (const Database::Row& row : world.database.run("SELECT id, sender, time, type, content FROM messages "
                                                       "WHERE receiver = ? ORDER BY id LIMIT ? OFFSET ?",
                                                       uid, part.count, part.begin))
        messages.push_back(messageOf(world, uid, row));
    return messages;
}

}  // namespace localserver
