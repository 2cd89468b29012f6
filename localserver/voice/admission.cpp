/*
 * Checks a voice login in three steps: the form of its id and name, then the session, then
 * membership of the hall or match.
 */
#include "localserver/voice/admission.h"

#include <charconv>

#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"

namespace localserver {

bool mayTalk(World& world, const Voice::Login& login) {
    const std::string& id = login.user().id();
    std::int64_t uid = 0;
    // Only a number's plain form passes below: "007" gives 7, and too large a number leaves uid at
    // 0.
    std::from_chars(id.data(), id.data() + id.size(), uid);
    // The others know him by these.
    if (std::to_string(uid) != id || login.user().name().size() > longest_name) return false;
    if (!opensSession(world, uid, login.token())) return false;
    const Hall* hall = world.halls->find(login.room());
    if (hall && hall->find(uid)) return true;
    return world.matches->hasPlayedIn(login.room(), uid);
}

}  // namespace localserver
