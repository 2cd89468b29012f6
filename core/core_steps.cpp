/*
 * Fills two start-up steps with their work: loading the banned words and waking the data manager.
 */
#include "core/core_steps.h"

#include "core/data_manager.h"
#include "core/loger.h"
#include "core/startup_steps.h"
#include "core/string_part.h"

void fillCoreSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("ViolateInfo", [] { StringPart::ins().InitData(); });
    steps.fill("MgrInit", [](const StartupSteps::Report& report) {
        Loger::Debug("========== 初始化配置 =========");
        DataManager::Awake([report](float progress) {
            // Progress below 1 is passed over; only the full value completes the step.
            if (progress == 1) report(true);
        });
    });
}
