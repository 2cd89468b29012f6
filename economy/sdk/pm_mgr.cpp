/*
 * Asks the phone for permissions and passes on what it grants. A grant comes in two ways, as the
 * native "permission" message that Init subscribes to or as the answer to a question put by
 * GetPermission, and both end in granted(). There a microphone grant is first saved in the
 * preferences, then each listener hears the permission's name. GetPer_AUDIO leaves the room's id
 * in audio_room_id for that saving.
 */
#include "economy/sdk/pm_mgr.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "core/hub/native_bridge.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/util_json.h"
#include "engine/files/preferences.h"
#include "engine/host/host_bridge.h"
#include "net/socket/session_link.h"
#include "protocol/match/room.pb.h"

namespace {

std::map<engine::Key, SDK::PMMgr::Listener> pm_listener;
/// The room in which the player asked to be heard.
std::string audio_room_id = "0";

void granted(const std::string& permission) {
    // His own seat looks here whether he talks.
    if (permission == SDK::PMMgr::PM_AUDIO) engine::Preferences::set(SDK::PMMgr::OwnTalk, audio_room_id + "_open");
    // Going through a copy lets a listener add or remove owners without breaking the loop; the
    // look into the live map skips an owner that an earlier listener has removed.
    const auto listeners = pm_listener;  // some come and go with what they do
    for (const auto& [owner, listener] : listeners)
        if (pm_listener.contains(owner)) guarded("permission listener", owner, [&] { listener(permission); });
}

/// Names and results stand in two lists; what has no partner is passed over.
void heard(const nlohmann::json& message) {
    const nlohmann::json &names = message.at("permission"), &results = message.at("result");
    for (std::size_t i = 0; i < std::min(names.size(), results.size()); ++i) {
        // One malformed pair is logged and skipped, so the pairs after it still count.
        if (!names[i].is_string() || !results[i].is_number_integer()) {
            Loger::Error("no permission: " + names[i].dump() + " >> " + results[i].dump());
            continue;
        }
        const std::string name = names[i];
        Loger::Debug("权限：" + name + " >> " + results[i].dump());
        // Zero and above is a grant; a refusal such as -1 reaches no listener.
        if (results[i].get<int>() >= 0) granted(name);
    }
}

}  // namespace

namespace SDK {

void PMMgr::Init() {
    nyFramework::nyNative::AddListener("permission", heard);
}

void PMMgr::AddPmListener(const engine::Key& owner, Listener listener) {
    pm_listener[owner] = std::move(listener);
}

void PMMgr::RemovePmListener(const engine::Key& owner) {
    pm_listener.erase(owner);
}

bool PMMgr::CheckPermission(const std::string& permission) {
    const bool granted = engine::HostBridge::instance().isGranted(permission);
    if (!granted) Loger::Debug("没有权限：" + permission);
    return granted;
}

// When the permission is there already, `answered` does not run: the caller goes by the returned
// true.
bool PMMgr::GetPer_AUDIO(Callback answered) {
    if (CheckPermission(PM_AUDIO)) return true;
    const auto room = SessionLink::instance().room();
    // Set before asking, as granted() builds the saved value from it: room 12 gives "12_open", no
    // room gives "0_open".
    audio_room_id = std::to_string(room ? room->room_id() : 0);
    GetPermission(PM_AUDIO, std::move(answered));
    return false;
}

void PMMgr::GetPermission(const std::string& permission, Callback answered) {
    Loger::Debug("获取权限：" + permission);
    engine::HostBridge::instance().askFor(permission, [=](engine::Permission answer) {
        static const std::map<engine::Permission, std::string> names{
            {engine::Permission::Granted, "权限允许PermissionGrated:"},
            {engine::Permission::Denied, "权限拒绝PermissionDenied:"},
            {engine::Permission::NeverAskAgain, "权限拒绝且不再访问PermissionDAndDA:"}};
        Loger::Debug(names.at(answer) + permission);
        // Listeners hear of the grant before the asker's own callback runs. A refusal goes to the
        // callback alone.
        if (answer == engine::Permission::Granted) granted(permission);
        if (answered) answered(answer == engine::Permission::Granted);
    });
}

}  // namespace SDK
