#include "app/steps.h"

#include <nlohmann/json.hpp>

#include "account/user_part.h"
#include "app/user_room.h"
#include "core/content/language_label.h"
#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "core/resources/audio_manager.h"
#include "core/resources/build_info.h"
#include "core/startup/payment_link.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "match/search/match_part.h"
#include "net/clients/user_status.h"
#include "net/rpc/grpc_client.h"

namespace {

using nyFramework::ny_update;
using Report = StartupSteps::Report;

/// The phone tells where its user is; every call to the lobby server repeats it.
void askForSystemInfo(const Report& report) {
    using nyFramework::nyNative;
    nyNative::AddListener("sysInfo", [report](const nlohmann::json& message) {
        if (message.value("method", std::string()) != "sysInfo") return;
        AConst::Locale = message.value("local", std::string());
        GrpcClient::head_region = AConst::Locale;
        GrpcClient::head_tz = message.value("timeZone", std::string());
        report(true);
    });
    nyNative::SendToNative("sysInfo", "sysInfo");
}

/// The lobby shows what can be bought, but nobody waits long for that.
void initCoffer(const Report& report) {
    Loger::Debug("========== 初始化支付中台 =========");
    constexpr const char* Key = "initCoffer";
    constexpr float LongestSeconds = 3;
    const auto stopWaiting = [] {
        ny_update::RemoveUpdate(Key);
        ny_update::ClearLater(Key);
    };
    stopWaiting();
    const auto& askForGoods = PaymentLink::instance().InitCoffer;
    if (!askForGoods) return report(true);
    askForGoods();
    const auto end = [=] {
        stopWaiting();
        report(true);
    };
    ny_update::doUpdate(Key, [end](float) {
        if (PaymentLink::instance().hasGoods()) end();
    });
    ny_update::doLater(Key, end, LongestSeconds);
}

/// Whether the player is in a match that still runs.
void checkInGame(const Report& report) {
    Loger::Debug("========== 检测游戏 =========");
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    const auto answered = [report, before = MatchPart::ins().roomSes](const auto& reply) {
        MatchPart& match = MatchPart::ins();
        // Of one that was found meanwhile the answer knows nothing, and a lost one ends none that was found before.
        if (match.roomSes == before && tellsUserRoom(reply.get())) {
            match.roomSes = nullptr;
            if (reply->has_room_session()) match.adopt(reply->room_session());
        }
        report(true);
    };
    GClientUserStatus::GetUserRoomInfo(std::move(request), answered);
}

}  // namespace

void registerAppSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("PartInit", [] {
        Loger::Debug("========== 初始化游戏模块监听 =========");
        LanguageLabel::Init();
        Manager::AudioManager::InitSetAudio();
    });
    steps.fill("SysInit", [](const Report& report) {
        Loger::Debug("========== 初始化设配信息 =========");
        askForSystemInfo(report);
    });
    steps.fill("initCoffer", initCoffer);
    steps.fill("checkInGame", checkInGame);
}
