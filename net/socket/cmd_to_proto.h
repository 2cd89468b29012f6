#pragma once

#include <google/protobuf/generated_enum_reflection.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "protocol/common/common.pb.h"
#include "protocol/common/game_common.pb.h"

namespace Proto::Msg {
class Msg;
}
namespace Proto::SysNotify {
class S2CSysNotify;
}

/// Knows which message each command carries, and hands on what the game server sends by itself (see PushRoutes).
class CmdToProto {
  public:
    using Message = std::shared_ptr<google::protobuf::Message>;

    /// The message of a frame's body, none for a command that carries none or that nobody knows. Throws when the bytes
    /// are no such message.
    static Message CreateProto(std::uint32_t cmd, std::string_view bytes);
    /// The same for the commands of a running match.
    static Message CreateProto_M3(std::int32_t cmd, std::string_view bytes);

    static void S2CSysNotify(const Proto::SysNotify::S2CSysNotify& batch);
    static void SendToGame(const GameCommon::GameSrvMessage& envelope);
    static void ReciveChatInfo(const std::shared_ptr<Proto::Msg::Msg>& message);

    /// A value's name, or its number when it has none.
    template <class Enum>
    static std::string nameOf(std::int64_t number) {
        const auto* value = google::protobuf::GetEnumDescriptor<Enum>()->FindValueByNumber(static_cast<int>(number));
        return value ? value->name() : std::to_string(number);
    }
};
