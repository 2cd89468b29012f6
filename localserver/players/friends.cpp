/*
 * Keeps two relations between players in the database: whom somebody follows, and whom he met in
 * matches. Following is stored in one direction per row, and relationOf puts both directions
 * together. Opponents are written for a whole match at once and read back as a short list of the
 * latest.
 */
#include "localserver/players/friends.h"

#include <algorithm>

#include "localserver/players/robots.h"

namespace localserver {
namespace {

constexpr int most_opponents = 20;

std::vector<std::int64_t> numbers(const std::vector<Database::Row>& rows) {
    std::vector<std::int64_t> result;
    for (const Database::Row& row : rows) result.push_back(row.number(0));
    return result;
}

}  // namespace

bool follows(World& world, std::int64_t uid, std::int64_t other) {
    return !world.database.run("SELECT 1 FROM friends WHERE uid = ? AND other = ?", uid, other).empty();
}

// Following somebody again changes nothing: the second insert is ignored, so the first time stays
// and with it the place in followedBy.
void follow(World& world, std::int64_t uid, std::int64_t other) {
    world.database.run("INSERT OR IGNORE INTO friends (uid, other, since) VALUES (?, ?, ?)", uid, other, world.clock());
}

void unfollow(World& world, std::int64_t uid, std::int64_t other) {
    world.database.run("DELETE FROM friends WHERE uid = ? AND other = ?", uid, other);
}

// The answer is from the side of uid: if only other follows uid, it is BeFollowed, and with the
// two swapped it is Follow.
Common::FollowRelation relationOf(World& world, std::int64_t uid, std::int64_t other) {
    const bool follows_him = follows(world, uid, other), followed = follows(world, other, uid);
    if (follows_him) return followed ? Common::FollowActionMutualFollow : Common::FollowActionFollow;
    return followed ? Common::FollowActionBeFollowed : Common::FollowActionUnKnown;
}

std::int64_t countFollowed(World& world, std::int64_t uid) {
    return world.database.run("SELECT count(*) FROM friends WHERE uid = ?", uid).at(0).number(0);
}

std::vector<std::int64_t> followedBy(World& world, std::int64_t uid, Part part) {
    return numbers(world.database.run("SELECT other FROM friends WHERE uid = ? ORDER BY since, other LIMIT ? OFFSET ?",
                                      uid, part.count, part.begin));
}

void rememberOpponents(World& world, const std::vector<std::int64_t>& players) {
    for (const std::int64_t uid : players) {
        // Robots get no list of their own but do appear in those of others: after a match of A, B
        // and a robot, A has B and the robot, B has A and the robot.
        if (isRobot(uid)) continue;
        for (const std::int64_t other : players)
            if (other != uid)
                world.database.run("INSERT OR REPLACE INTO opponents (uid, other, time) VALUES (?, ?, ?)", uid, other,
                                   world.clock());
    }
}

std::vector<std::int64_t> opponentsOf(World& world, std::int64_t uid) {
    // Sorting by the newest first makes the limit cut off the oldest. The list is turned round
    // only afterwards; an ascending query with the same limit would keep the oldest 20 instead.
    std::vector<std::int64_t> players = numbers(world.database.run(
        "SELECT other FROM opponents WHERE uid = ? ORDER BY time DESC, other LIMIT ?", uid, most_opponents));
    std::ranges::reverse(players);
    return players;
}

}  // namespace localserver
