/*
 * Gives each part event its name as text, for the log, by using the event's number as an index
 * into a table.
 */
#include "core/hub/part_event.h"

#include <array>

namespace {

// The order must be that of the enum, whose values count from 0: CHANGE_COIN is 5 and takes the
// sixth name. Two names in the wrong order would still compile.
constexpr std::array<std::string_view, 39> names{"APP_NACTIVE",          "APP_ACTIVE",        "NET_DISCONNECT",
                                                 "NET_RECONNECT",        "UPDATE_USERINFO",   "CHANGE_COIN",
                                                 "CHANGE_DIAMOND",       "CHANGE_XCOIN",      "CHANGE_WEALTH",
                                                 "CHANGE_CHARM",         "CHANGE_NAME",       "CHANGE_EXP",
                                                 "CHANGE_PROP",          "CHANGE_PACKAGE",    "CHANGE_LANGUAGE",
                                                 "CHANGE_FRAME",         "CHANGE_HEAD",       "CHANGE_GENDER",
                                                 "CHANGE_SIGNINSTATE",   "CHANGE_DAILYSPIN",  "CHANGE_SEGMENT_HIGHEST",
                                                 "CHANGE_SEGMENTREWORD", "CHANGE_STORELIMIT", "CHANGE_AVATARHEAD",
                                                 "CHANGE_FIRSTPAY",      "CHANGE_GUIDE",      "ADD_FRIENDS",
                                                 "UPDATA_FRIENDS",       "UPDATA_PLAYERINFO", "UNFOLLOW_FRIENDS",
                                                 "UPDATA_CHATLIST",      "CHANGE_CHATLIST",   "CHANGE_MAP",
                                                 "CHANGE_STAR",          "CHANGE_SEASON",     "CHANGE_MEDAL",
                                                 "UPDATA_LOGIN",         "UPDATA_TIME",       "GAME_LOADPALYER"};
// The last event is 38, so 39 names are needed. An event put in before it without a new array size
// stops the build; one added behind it must take its place in this check.
static_assert(names.size() == static_cast<std::size_t>(PartEvent::GAME_LOADPALYER) + 1);

}  // namespace

std::string_view eventName(PartEvent event) {
    // A number outside the table throws std::out_of_range. The view points to a literal and stays
    // valid.
    return names.at(static_cast<std::size_t>(event));
}
