#include "localserver/services/services.h"

namespace localserver {

Rpcs allRpcs() {
    Rpcs rpcs;
    for (const auto add : {addAccounts, addActivity, addBalances, addBuddies, addChats, addCollections,
                           addConfiguration, addGifts, addHalls, addInvitations, addPayments, addPhone, addProps,
                           addRanks, addSeasons, addSignIn, addTasks, addUserStatus, addVoiceRooms})
        add(rpcs);
    return rpcs;
}

}  // namespace localserver
