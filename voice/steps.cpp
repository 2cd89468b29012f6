/*
 * Wires voice into the program by filling hooks that others call later: the engine factory, the
 * leaving of voice rooms and a start-up step.
 */
#include "voice/steps.h"

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/settings/settings.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "net/socket/socket_client.h"
#include "voice/relay_client.h"
#include "voice/sdk_zego.h"

void registerVoiceSteps(voice::Headset headset) {
    using SDK::sdk_Zego;
    // The game's own service asks for no profile: who may talk where is known from the game.
    sdk_Zego::makeEngine = [headset = std::move(headset)](const voice::Profile&) {
        // A callable rather than a value: address, port and token are read whenever it is called,
        // not fixed when the engine is made.
        const auto access = [] {
            return voice::RelayAccess{SocketClient::IP, Settings::current().voicePort, UserPart::tcp_token.token()};
        };
        // Passed without a move, so the factory keeps its headset for further calls.
        return std::make_unique<voice::RelayClient>(access, headset);
    };
    AccountLink::instance().leaveVoices = [] { sdk_Zego::LogoutRoom(sdk_Zego::room_type); };
    // On anything but "ANDROID" this step only logs.
    StartupSteps::instance().fill("initZego", [] {
        Loger::Debug("============ 初始化语音 ===========");
        if (nyFramework::nyNative::RunningTime() == "ANDROID") sdk_Zego::Init();
    });
}
