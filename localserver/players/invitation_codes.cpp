/*
 * Turns a player's uid into a code in base 36 and back, so that a code needs no storage: 1295
 * becomes ZZ.
 */
#include "localserver/players/invitation_codes.h"

#include <charconv>

#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"

namespace localserver {
namespace {

constexpr int base = 36;

}  // namespace

std::string invitationCodeOf(std::int64_t uid) {
    // The largest 64-bit number has 13 digits in base 36, so 16 characters suffice even with a
    // sign.
    char text[16];
    const auto end = std::to_chars(text, text + sizeof text, uid, base).ptr;
    std::string code(text, end);
    for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    return code;
}

std::int64_t inviterWith(World& world, const std::string& code) {
    std::int64_t uid = 0;
    const auto [end, error] = std::from_chars(code.data(), code.data() + code.size(), uid, base);
    // The whole code must be a number: an empty one gives an error, and trailing characters leave
    // end short. Small letters are read like capitals.
    const bool good = error == std::errc() && end == code.data() + code.size() && !isRobot(uid);
    return good && accountExists(world, uid) ? uid : 0;
}

}  // namespace localserver
