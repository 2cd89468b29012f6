/*
 * Registers core's two parts in the start-up table; nothing runs here, since each step waits until
 * its name is run.
 */
#include "core/startup/core_steps.h"

#include "core/content/data_manager.h"
#include "core/content/string_part.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"

void fillCoreSteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("ViolateInfo", [] { StringPart::ins().InitData(); });
    steps.fill("MgrInit", [](const StartupSteps::Report& report) {
        Loger::Debug("========== 初始化配置 =========");
        DataManager::Awake([report](float progress) {
            // Earlier progress is ignored; the step reports only on exactly 1.
            if (progress == 1) report(true);
        });
    });
}
