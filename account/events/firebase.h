#pragma once

#include <string>

/// The analytics service, which the phone carries. Nothing waits for an answer.
namespace SDK::Firebase {

void LogEvent(const std::string& event);
void Login();
void SignUP();

}  // namespace SDK::Firebase
