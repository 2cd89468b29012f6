/*
 * Fills in four named steps of the start: the match's parts are initialised, the guide's progress
 * is fetched, and two checks ask about a room. Steps that wait for an answer get a Report and call
 * it, or hand it on, once they are through.
 */
#include "match/steps.h"

#include "core/startup/game_manager.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "engine/files/preferences.h"
#include "match/play/chat_part.h"
#include "match/play/gift_part.h"
#include "match/rooms/room_match_part.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "net/clients/activity.h"
#include "net/rpc/ask_until.h"
#include "progress/guide_progress.h"

namespace {

using Report = StartupSteps::Report;

void initGuide(const Report& report) {
    Loger::Debug("========== 初始化引导 ==========");
    // Only a reply that is not null is accepted, so the handler may read it unchecked. The report
    // comes last: whoever waits for it finds GuideStep set.
    askUntil(
        GClientActivity::NoviceRecordGet, {}, {"GameInit", 1}, [](const auto& reply) { return reply != nullptr; },
        [report](const std::shared_ptr<Activity::NoviceRecordGetRsp>& reply) {
            GuideProgress::GuideStep = GuideProgress::stepAfter(reply->status());
            if (Manager::GameManager::TEST && engine::Preferences::text("TestGuide") == "true") {
                // Switched off as it is used, so one setting restarts the guide for a single
                // start.
                engine::Preferences::set("TestGuide", "false");
                GuideProgress::GuideStep = 1;
            }
            report(true);
        });
}

}  // namespace

void registerMatchSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("PartInit", [] {
        MatchPart::ins().Init();
        ChatPart::ins().Init();
        GiftPart::ins().Init();
    });
    steps.fill("InitGuide", initGuide);
    steps.fill("checkInRoom", [](const Report& report) {
        Loger::Debug("========== 检测房间 =========");
        RoomPart::ins().CheckInRoom([report](const auto&) {
            Loger::Debug(RoomPart::ins().isInRoom() ? "=============== 在房间中 ============="
                                                    : "=============== 不在房间中 =============");
            // True in either case: being in no room is an answer, not a failure.
            report(true);
        });
    });
    steps.fill("CheckMatch", [](const Report& report) { RoomMatchPart::ins().CheckInRoom(report); });
}
