#pragma once

#include "localserver/base/world.h"
#include "protocol/social/msg.pb.h"

namespace localserver {

/// Keeps a message for its receiver until he has taken it in, and tells him when he is connected.
void sendChat(World& world, std::int64_t from, std::int64_t to, Proto::Msg::MsgType type, const std::string& content);
/// What a player has not taken in yet, the oldest first. Of very many only the latest wait for him.
std::int64_t countUnread(World& world, std::int64_t uid);
std::vector<Proto::Msg::Msg> unreadOf(World& world, std::int64_t uid, Part part);

}  // namespace localserver
