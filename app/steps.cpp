#include "app/steps.h"

#include <nlohmann/json.hpp>

#include "account/user_part.h"
#include "core/audio_manager.h"
#include "core/build_info.h"
#include "core/frame_hub.h"
#include "core/game_manager.h"
#include "core/language_label.h"
#include "core/loger.h"
#include "core/native_bridge.h"
#include "core/startup_steps.h"
#include "engine/preferences.h"
#include "match/guide_part.h"
#include "match/match_part.h"
#include "net/clients/activity.h"
#include "net/clients/user_status.h"
#include "net/grpc_client.h"

namespace {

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

void initGuide(const Report& report) {
    Loger::Debug("========== 初始化引导 ==========");
    GClientActivity::NoviceRecordGet({}, [report](const std::shared_ptr<Activity::NoviceRecordGetRsp>& reply) {
        if (!reply)
            return nyFramework::ny_update::doLater(
                "GameInit", [report] { initGuide(report); }, 1);
        GuidePart::GuideStep = GuidePart::stepAfter(reply->status());
        if (Manager::GameManager::TEST && engine::Preferences::text("TestGuide") == "true") {
            engine::Preferences::set("TestGuide", "false");
            GuidePart::GuideStep = 1;
        }
        report(true);
    });
}

/// Whether the player is in a match that still runs.
void checkInGame(const Report& report) {
    Loger::Debug("========== 检测游戏 =========");
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    GClientUserStatus::GetUserRoomInfo(request, [report](const std::shared_ptr<Tessel::GetUserRoomInfoResp>& reply) {
        MatchPart& match = MatchPart::ins();
        match.roomSes = nullptr;
        if (reply && reply->has_room_session()) match.adopt(reply->room_session());
        report(true);
    });
}

}  // namespace

void registerAppSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("PartInit", [] {
        Loger::Debug("========== 初始化游戏模块监听 =========");
        MatchPart::ins().Init();
        LanguageLabel::Init();
        Manager::AudioManager::InitSetAudio();
    });
    steps.fill("SysInit", [](const Report& report) {
        Loger::Debug("========== 初始化设配信息 =========");
        askForSystemInfo(report);
    });
    steps.fill("InitGuide", initGuide);
    steps.fill("checkInGame", checkInGame);
}
