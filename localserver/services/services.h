#pragma once

#include "localserver/lobby/rpcs.h"

namespace localserver {

/// One function and file for each service.
void addAccounts(Rpcs& rpcs);
void addActivity(Rpcs& rpcs);
void addBalances(Rpcs& rpcs);
void addBuddies(Rpcs& rpcs);
void addChats(Rpcs& rpcs);
void addCollections(Rpcs& rpcs);
void addConfiguration(Rpcs& rpcs);
void addGifts(Rpcs& rpcs);
void addHalls(Rpcs& rpcs);
void addInvitations(Rpcs& rpcs);
void addPayments(Rpcs& rpcs);
void addPhone(Rpcs& rpcs);
void addProps(Rpcs& rpcs);
void addRanks(Rpcs& rpcs);
void addSeasons(Rpcs& rpcs);
void addSignIn(Rpcs& rpcs);
void addTasks(Rpcs& rpcs);
void addUserStatus(Rpcs& rpcs);
void addVoiceRooms(Rpcs& rpcs);

/// Everything that the lobby answers.
Rpcs allRpcs();

}  // namespace localserver
