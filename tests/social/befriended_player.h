/*
 * Signs a player in with the social steps and panels registered, and lets a test write to him as a
 * robot through the server's own chat. The chat part and the account link outlive a test, so the
 * destructor empties them.
 */
#pragma once

#include "account/account_link.h"
#include "account/social_part.h"
#include "localserver/players/chat.h"
#include "net/socket/push_routes.h"
#include "social/models/chat_room_part.h"
#include "social/panels.h"
#include "social/steps.h"
#include "tests/support/signed_in_player.h"

/// A player in the lobby to whom robots write.
class BefriendedPlayer : public SignedInPlayer {
  protected:
    BefriendedPlayer() {
        registerSocialSteps();
        registerSocialPanels();
        // A test hands over what the server sends when it likes.
        PushRoutes::instance().onChat = nullptr;
    }
    ~BefriendedPlayer() override {
        chats.Chating = false;
        chats.ChatRoomInfo = {};
        AccountLink::instance() = {};
    }

    Proto::Msg::Msg write(std::int64_t from, const std::string& content,
                          Proto::Msg::MsgType type = Proto::Msg::PlainText) {
        const std::lock_guard lock(server->world().mutex);
        localserver::sendChat(server->world(), from, UserPart::Uid, type, content);
        // The message just sent is the last unread one: with three unread the offset is 2. The
        // lock is held from sending to reading, so that no other message gets between.
        const std::int64_t last = localserver::countUnread(server->world(), UserPart::Uid) - 1;
        return localserver::unreadOf(server->world(), UserPart::Uid, {last, 1}).at(0);
    }

    static inline ChatRoomPart& chats = ChatRoomPart::ins();
    static constexpr std::int64_t Ann = 101, Ben = 102;
};
