#pragma once

#include "localserver/lobby/rpcs.h"

namespace localserver {

// One function and file for each service.
void addConfiguration(Rpcs& rpcs);
void addSignIn(Rpcs& rpcs);
void addUserStatus(Rpcs& rpcs);

// Everything that the lobby answers.
Rpcs allRpcs();

}  // namespace localserver
