#include "ui/touch/ny_input.h"

#include "core/hub/native_bridge.h"
#include "ui/touch/ny_toucher.h"

void ny_input::created() {
    ny_toucher& toucher = ny_toucher::of(node());
    toucher.event_down.clear();
    toucher.event_down.add([](engine::Vec2) { EnableInput(); });
}

void ny_input::EnableInput() {
    // The phone's answer changes nothing here, but a message without a handler would be reported as a mistake.
    nyFramework::nyNative::AddListener("ny_input", [](const auto&) {});
    nyFramework::nyNative::SendToNative("ny_input", "enableinput");
}
