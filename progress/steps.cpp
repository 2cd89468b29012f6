/*
 * Connects the progress parts to start-up and to the economy code. registerProgressSteps() stores
 * functions under the names of the start-up steps and in EconomyLink; the parts do their work when
 * those functions are called. The steps that load from the server pass their report on to the part
 * or call it from the part's callback, so they count as done when the data is there.
 */
#include "progress/steps.h"

#include "core/hub/frame_hub.h"
#include "core/startup/startup_steps.h"
#include "core/tools/kept.h"
#include "economy/owned/economy_link.h"
#include "progress/daily_spin_part.h"
#include "progress/map_part.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "progress/sign_in_part.h"
#include "progress/unlock_part.h"

namespace {

using Report = StartupSteps::Report;

void loadSeason(const Report& report) {
    SeasonPart::ins().InitData();
    SeasonPart::ins().Init([report](bool success) {
        if (success) return report(true);
        // A failure is not reported; the load is tried again later. The step thus reports success
        // or is still waiting.
        nyFramework::ny_update::doLater(
            "GameInit", [report] { loadSeason(report); }, 2);
    });
}

}  // namespace

void registerProgressSteps() {
    EconomyLink& economy = EconomyLink::instance();
    economy.addSpins = [](int count) {
        DailySpinPart& wheel = DailySpinPart::ins();
        wheel.DailySpinNumber(keptSum(wheel.DailySpinNumber(), count));
    };
    economy.readSpins = [] { DailySpinPart::ins().GetDailyTimeInfo(); };
    economy.spinsTold = [] { return DailySpinPart::ins().told(); };
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("SeasonInfo", loadSeason);
    steps.fill("SiginInfo", [](const Report& report) {
        SignInPart::ins().InitData();
        SignInPart::ins().LoadSignInData([report] { report(true); });
    });
    steps.fill("DailyTimeInfo", [](const Report& report) {
        DailySpinPart::ins().InitDailyData();
        DailySpinPart::ins().GetDailyTimeInfo([report] { report(true); });
    });
    steps.fill("GetMapInfo", [](const Report& report) { MapPart::ins().InitMap(report); });
    // Gates that depend on tiers read the ladder and the season's highest experience, so what this
    // finds closed depends on SeasonInfo and SegmentInfo having been loaded.
    steps.fill("UnLockInfo", [] { UnLockPart::ins().InitUnLockData(); });
    steps.fill("SegmentInfo", [](const Report& report) {
        // The ladder has to be built first: an answer that met an empty list would mark nothing.
        SegmentPart::ins().InitSegmentInfo();
        SegmentPart::ins().LoadSegmentInfo([report] { report(true); });
    });
}
