/*
 * Hands events to the phone's "firebase" side over the native bridge, with sign-in and sign-up as
 * methods of their own.
 */
#include "account/events/firebase.h"

#include "core/hub/native_bridge.h"

using nyFramework::nyNative;

namespace SDK {

void Firebase::LogEvent(const std::string& event) {
    nyNative::SendToNative("firebase", "logevent", {{"item_name", event}});
}

void Firebase::Login() {
    nyNative::SendToNative("firebase", "login");
}

void Firebase::SignUP() {
    nyNative::SendToNative("firebase", "signup");
}

}  // namespace SDK
