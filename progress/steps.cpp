#include "progress/steps.h"

#include "core/startup/startup_steps.h"
#include "progress/daily_spin_part.h"
#include "progress/map_part.h"
#include "progress/sign_in_part.h"

void registerProgressSteps() {
    using Report = StartupSteps::Report;
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("SiginInfo", [](const Report& report) {
        SignInPart::ins().InitData();
        SignInPart::ins().LoadSignInData([report] { report(true); });
    });
    steps.fill("DailyTimeInfo", [](const Report& report) {
        DailySpinPart::ins().InitDailyData();
        DailySpinPart::ins().GetDailyTimeInfo([report] { report(true); });
    });
    steps.fill("GetMapInfo", [](const Report& report) { MapPart::ins().InitMap(report); });
}
