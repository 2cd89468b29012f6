#include "localserver/players/robots.h"

#include <algorithm>
#include <numeric>

namespace localserver {
namespace {

struct Robot {
    const char* name;
    const char* country;
};

constexpr Robot robots[] = {
    {"Amelie", "fr"}, {"Ben", "us"},  {"Clara", "de"}, {"Diego", "mx"}, {"Elif", "tr"},  {"Finn", "ie"},
    {"Gita", "in"},   {"Hugo", "fr"}, {"Ines", "pt"},  {"Jonas", "de"}, {"Kaya", "tr"},  {"Leo", "it"},
    {"Mei", "cn"},    {"Nils", "se"}, {"Olga", "pl"},  {"Pablo", "es"}, {"Quinn", "us"}, {"Rosa", "it"},
    {"Sami", "fi"},   {"Tara", "in"}, {"Umar", "sa"},  {"Vera", "cz"},  {"Wim", "nl"},   {"Xenia", "gr"},
    {"Yuki", "jp"},   {"Zoe", "gb"},  {"Arun", "th"},  {"Budi", "id"},  {"Carla", "br"}, {"Dara", "ie"},
};
static_assert(std::size(robots) == last_robot - first_robot + 1);

constexpr int heads = 10;  // that everybody owns, from 10001 on; odd ones are boys
constexpr int experience_step = 60;

}  // namespace

void makeRobots(World& world) {
    for (int i = 0; i < static_cast<int>(std::size(robots)); ++i) {
        const int head = i % heads;
        world.database.run(
            "INSERT OR IGNORE INTO accounts (uid, name, gender, head, country, created, coins, diamonds, exp, stars, "
            "played, won, highest_score) VALUES (?, ?, ?, ?, ?, ?, 5000, 100, ?, ?, ?, ?, ?)",
            first_robot + i, robots[i].name, head % 2 + 1, 10001 + head, robots[i].country, world.seconds(),
            i * experience_step, 3 * i, 10 + 4 * i, 5 + 2 * i, 3000 + 100 * i);
    }
}

void scoreRobots(World& world, std::int64_t season_start) {
    // Primes scatter them, so that each board of each season has an order of its own.
    world.database.run(
        "INSERT OR IGNORE INTO seasons (uid, start, exp, coins, charm, wealth) SELECT uid, ?1, exp, "
        "(uid * 37 + ?2) % 101 * 40 + 100, (uid * 53 + ?2) % 97 * 3 + 5, (uid * 71 + ?2) % 89 * 6 + 5 "
        "FROM accounts WHERE uid BETWEEN ?3 AND ?4",
        season_start, season_start / 86400, first_robot, last_robot);
}

std::vector<std::int64_t> drawRobots(World& world, size_t count, const std::vector<std::int64_t>& players) {
    std::vector<std::int64_t> free(std::size(robots));
    std::iota(free.begin(), free.end(), first_robot);
    std::erase_if(free, [&](std::int64_t uid) { return std::ranges::find(players, uid) != players.end(); });
    std::ranges::shuffle(free, world.random);
    free.resize(std::min(count, free.size()));
    return free;
}

}  // namespace localserver
