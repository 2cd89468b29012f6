#include "voice/steps.h"

#include "core/hub/native_bridge.h"
#include "core/startup/startup_steps.h"
#include "voice/sdk_zego.h"

void registerVoiceSteps() {
    StartupSteps::instance().fill("initZego", [] {
        if (nyFramework::nyNative::RunningTime() == "ANDROID") SDK::sdk_Zego::Init();
    });
}
