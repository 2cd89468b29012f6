/*
 * Turns command numbers and bytes into protobuf messages by way of two tables, and passes pushes
 * on to the handlers in PushRoutes. Match messages are wrapped twice: the first table decodes the
 * frame's body to a GameSrvMessage, and SendToGame then decodes the data inside it with the second
 * table. Bytes that don't parse throw out of here, so the caller has to catch.
 */
#include "net/socket/cmd_to_proto.h"

#include <map>

#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "net/socket/decode.h"
#include "net/socket/message_log.h"
#include "net/socket/push_routes.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/match/room.pb.h"
#include "protocol/match/vex_match3.pb.h"
#include "protocol/social/msg.pb.h"
#include "protocol/socket/handshake.pb.h"

namespace {

using Decoder = CmdToProto::Message (*)(std::string_view bytes);
using Decoders = std::map<std::int64_t, Decoder>;

// Gives decode<Message> the common return type, so that all entries fit one kind of function
// pointer.
template <class Message>
CmdToProto::Message as(std::string_view bytes) {
    return decode<Message>(bytes);
}

// A null entry marks a command that is known to carry no message; a missing one is logged as an
// error.
const Decoders& parser_cmd() {
    static const Decoders table{
        {Common::KHeartbeatRsp, nullptr},
        {Common::KSysNotify, as<Proto::SysNotify::S2CSysNotify>},
        {Common::KHandshakeRsp, as<Proto::Handshake::S2CHandshakeRsp>},
        {Common::KRoomMatchRsp, as<GameMatchCommon::GameMatchRsp>},
        {Common::KRoomMatchResultNty, as<GameMatchCommon::GameMatchResult>},
        {Common::KRoomEnterRsp, as<Room::EnterRoomRsp>},
        {Common::KRoomSrvRsp, as<GameCommon::GameSrvMessage>},
        {Common::KRoomSrvNty, as<GameCommon::GameSrvMessage>},
        {Common::KRoomUnmatchRsp, as<GameMatchCommon::GameUnmatchRsp>},
        {Common::KEventsNotify, as<Proto::Msg::Msg>},
    };
    return table;
}

// Several commands share Match3Context, so a handler must tell them apart by the command, not by
// the message's type.
const Decoders& parser_m3() {
    static const Decoders table{
        {GameCommon::MsBlockMoveRsp, as<VexMatch3::BlockChangeRsp>},
        {GameCommon::MsUsePropsRsp, as<VexMatch3::UsePropsRsp>},
        {GameCommon::MsUseSkillRsp, as<VexMatch3::UseSkillRsp>},
        {GameCommon::MsTestSpecialRsp, as<VexMatch3::TestSoecialRsp>},
        {GameCommon::MsCheckDeadlockRsp, as<VexMatch3::CheckDeadlockRsp>},
        {GameCommon::MsInGameChatRsp, as<VexMatch3::InGameChatRsp>},
        {GameCommon::MsInGameGiftRsp, as<VexMatch3::InGameGameGiftRsp>},
        {GameCommon::MsGameStartBrd, as<VexMatch3::Match3Context>},
        {GameCommon::MsRoundStartBrd, as<VexMatch3::Match3Context>},
        {GameCommon::MsTurnPlayBrd, as<VexMatch3::Match3Context>},
        {GameCommon::MsGameOverBrd, as<VexMatch3::GameOverRsp>},
    };
    return table;
}

// Enum serves only to name an unknown command in the log. The 64-bit key holds both the unsigned
// frame commands and the signed match commands without changing their value.
template <class Enum>
CmdToProto::Message decodeBy(const Decoders& table, std::int64_t cmd, std::string_view bytes) {
    const auto entry = table.find(cmd);
    if (entry == table.end()) {
        Loger::Error("Can not found " + CmdToProto::nameOf<Enum>(cmd) + " in CmdToProto");
        return nullptr;
    }
    return entry->second ? entry->second(bytes) : nullptr;
}

}  // namespace

CmdToProto::Message CmdToProto::CreateProto(std::uint32_t cmd, std::string_view bytes) {
    return decodeBy<Common::Cmd>(parser_cmd(), cmd, bytes);
}

CmdToProto::Message CmdToProto::CreateProto_M3(std::int32_t cmd, std::string_view bytes) {
    return decodeBy<GameCommon::Match3SEL>(parser_m3(), cmd, bytes);
}

void CmdToProto::S2CSysNotify(const Proto::SysNotify::S2CSysNotify& batch) {
    for (const auto& notice : batch.notify_list()) {
        const std::string kind = std::to_string(notice.biz()) + "/" + std::to_string(notice.classify());
        if (notice.biz() == Proto::SysNotify::UserInfoUpdateNty) Loger::Debug("user info changed: " + kind);
        // The exact kind wins over the handler for the whole business: 3/7 looks for {3, 7} first
        // and then for {3, -1}.
        const auto* handler =
            PushRoutes::instance().noticeHandler(static_cast<int>(notice.biz()), static_cast<int>(notice.classify()));
        if (handler) guarded("notification", kind, [&] { (*handler)(notice); });
    }
}

// With a code other than 0 the data is not decoded and the handler gets no message. A command
// missing from the table also gives none, but with code 0, so handlers must check the message as
// well as the code.
void CmdToProto::SendToGame(const GameCommon::GameSrvMessage& envelope) {
    const int code = envelope.rsp_head().code();
    const Message message = code == 0 ? CreateProto_M3(envelope.cmd(), envelope.data()) : nullptr;
    logMessage("[NET][GRESP] " + nameOf<GameCommon::Match3SEL>(envelope.cmd()), message.get());
    // A refused test of the board interests nobody.
    if (envelope.cmd() == GameCommon::MsTestSpecialRsp && code != 0) return;
    if (const auto* handler = PushRoutes::instance().gameHandler(envelope.cmd()))
        (*handler)(static_cast<GameCommon::Match3SEL>(envelope.cmd()), message, code);
}

void CmdToProto::ReciveChatInfo(const std::shared_ptr<Proto::Msg::Msg>& message) {
    if (PushRoutes::instance().onChat) PushRoutes::instance().onChat(message);
}
