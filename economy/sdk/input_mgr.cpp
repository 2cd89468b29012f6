#include "economy/sdk/input_mgr.h"

#include <utility>

#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "engine/elements/input_field.h"

namespace {

constexpr const char* Key = "inputMgr";

/// The message that the next keyboard causes. It stays until somebody asks for the other one.
const char* mode = "";
bool isSet = false;

void use(const char* newMode) {
    mode = newMode;
    nyFramework::ny_update::doUpdate(Key, [](float) {
        const bool visible = engine::SoftKeyboard::visible;
        if (std::exchange(isSet, visible) || !visible) return;
        nyFramework::ny_update::doLater(
            Key, [] { nyFramework::nyNative::SendToNative("inputmanager", mode); }, 0);
    });
}

}  // namespace

namespace SDK {

void InputMgr::SetInputTalk() {
    use("setinputtalk");
}

void InputMgr::SetInputSearch() {
    use("setinputsearch");
}

}  // namespace SDK
