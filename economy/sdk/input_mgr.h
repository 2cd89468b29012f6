#pragma once

/// Tells the phone which keyboard a text field needs, each time one comes up: it shows other keys for a chat than for
/// a search.
namespace SDK::InputMgr {

void SetInputTalk();
void SetInputSearch();

}  // namespace SDK::InputMgr
