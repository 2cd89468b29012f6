#pragma once

#include "localserver/base/world.h"
#include "protocol/socket/sys_notify.pb.h"

namespace localserver {

/// Tells a player something that he has not asked for. `classify` is a number of the business's own list.
void notify(World& world, std::int64_t uid, Proto::SysNotify::Biz business, int classify,
            const google::protobuf::Message& content);
/// Tells a room's voice channel something about one of its members: all others hear it.
void tellRoom(World& world, const std::string& room, std::int64_t uid, Proto::SysNotify::Biz business, int classify,
              const google::protobuf::Message& content);

}  // namespace localserver
