#include "localserver/players/days.h"

namespace localserver {

// Keeps each daily count as two notes, the number and its day, so that a count from another day
// reads as 0.
std::int64_t dailyCount(World& world, std::int64_t uid, const std::string& what) {
    return note(world, uid, what + " date") == today(world) ? note(world, uid, what) : 0;
}

void countToday(World& world, std::int64_t uid, const std::string& what) {
    // The count goes first: with today's date already set, dailyCount would take an old number for
    // today's.
    setNote(world, uid, what, dailyCount(world, uid, what) + 1);
    setNote(world, uid, what + " date", today(world));
}

}  // namespace localserver
