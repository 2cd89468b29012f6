/*
 * Hangs the social parts into the hooks that the modules below offer: steps of the start-up under
 * their names, routes for pushed messages, and the questions of lobby and economy. Registering
 * only stores callbacks, and each reaches its part through ins() when it is called. It therefore
 * has to happen before the start-up runs its steps. A step that takes a report is over when that
 * report is called.
 */
#include "social/steps.h"

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/startup/lobby_link.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "economy/owned/economy_link.h"
#include "engine/base/log.h"
#include "net/socket/push_routes.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "social/models/chat_room_part.h"
#include "social/models/invite_room_part.h"
#include "social/models/voice_chat_part.h"

namespace {

using Report = StartupSteps::Report;

/// The player has given away a piece of his backpack.
void fileGift(std::int64_t partner, int piece) {
    // The player is the sender, but the line is filed under the partner's uid, which is the
    // conversation it belongs to. The content is text, so piece 12 is kept as "12".
    const auto gift = std::make_shared<EventInformData>(EventInformData{.senduid = UserPart::Uid,
                                                                        .receiveuid = partner,
                                                                        .id = -1,
                                                                        .time = TimerPart::SERVICE_TIME(),
                                                                        .contenttype = Proto::Msg::SendPkgGift,
                                                                        .content = std::to_string(piece)});
    ChatRoomPart::ins().AddChatRoomInfo(partner, gift);
}

void registerInviteRoom() {
    using namespace Proto::SysClassifyGameNty;
    // All five notices go to the same handler, which gets the whole notice and so has to tell them
    // apart itself.
    for (const int classify : {GncGameHallReleaseNty, GncGameInvitationInformNty, GncGameUserLeaveRoom,
                               GncGameUserRejoinRoom, GncGameUserChangeProps})
        PushRoutes::instance().onNotice(Proto::SysNotify::GameNty, classify, [](const PushRoutes::Notice& notice) {
            InviteRoomPart::ins().OnServiceBrd(notice);
        });
    LobbyLink::instance().BuildRoom = [] { InviteRoomPart::ins().BuildRoom(); };
    StartupSteps::instance().fill("CheckInviteRoom", [](const Report& report) {
        Loger::Debug("========== 检测邀战房间 =========");
        // The report is handed on, so the part decides when this step is over and how it went.
        InviteRoomPart::ins().CheckInRoom(report);
    });
}

}  // namespace

void registerSocialSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("ChatRoomInfo", [](const Report& report) {
        // What is stored is loaded before the rooms are asked for. The report is copied into the
        // inner callback because the answer may come after this function has returned.
        ChatRoomPart::ins().LoadChatInfo();
        ChatRoomPart::ins().GetChatRoomInfo([report] { report(true); });
    });
    PushRoutes::instance().onChat = [](const auto& message) { ChatRoomPart::ins().ReceiveRealTimeChat(*message); };
    LobbyLink::instance().GetHaveNReadMessage = [] { return ChatRoomPart::ins().GetHaveNReadMessage(); };
    EconomyLink::instance().chatPartner = [] { return ChatRoomPart::ins().chatPartner(); };
    EconomyLink::instance().fileGift = fileGift;
    registerInviteRoom();
    // This step takes no report, so it has nothing to wait for.
    steps.fill("VoiceChatPart::UpdatePropTime", [] { VoiceChatPart::ins().UpdatePropTime(); });
    steps.fill("GetVoiceChat", [](const Report& report) {
        engine::log(engine::LogLevel::Debug, "=============检测语聊房间==============");
        // Init comes before LoginLoad, which gets the report and with it the end of the step.
        VoiceChatPart::ins().Init();
        VoiceChatPart::ins().LoginLoad(report);
    });
}
