#pragma once

#include <functional>
#include <string>

#include "engine/base/key.h"

/// What the player lets the game use on his phone: for now the microphone, for talking to others.
namespace SDK::PMMgr {

inline const std::string PM_AUDIO = "android.permission.RECORD_AUDIO";
/// Under this the device remembers whether the player's own voice is open, and in which room he has chosen that.
inline const std::string OwnTalk = "player_talk_own";

using Listener = std::function<void(const std::string& permission)>;
using Callback = std::function<void(bool granted)>;

/// Hears what the phone tells of permissions by itself.
void Init();

/// Runs with each permission that is granted. An owner has one listener.
void AddPmListener(const engine::Key& owner, Listener listener);
void RemovePmListener(const engine::Key& owner);

bool CheckPermission(const std::string& permission);
/// True when the game may use the microphone; else asks the player, whose answer comes later.
bool GetPer_AUDIO(Callback answered = {});
void GetPermission(const std::string& permission, Callback answered = {});

}  // namespace SDK::PMMgr
