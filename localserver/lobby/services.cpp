/*
 * Lets the function of each service add its calls to one table.
 */
#include "localserver/lobby/services.h"

namespace localserver {

Rpcs allRpcs() {
    Rpcs rpcs;
    for (const auto add : {addConfiguration, addSignIn, addUserStatus}) add(rpcs);
    return rpcs;
}

}  // namespace localserver
