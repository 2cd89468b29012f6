#include "localserver/players/robots.h"

#include <algorithm>
#include <numeric>

#include "board/rules/props/prop_play.h"
#include "localserver/players/days.h"
#include "localserver/players/items.h"

namespace localserver {
namespace {

struct Robot {
    const char* name;
    const char* country;
};

/// Girls and boys by turns, as their heads come.
constexpr Robot robots[] = {
    {"Amelie", "fr"}, {"Ben", "us"},  {"Clara", "de"}, {"Diego", "mx"}, {"Elif", "tr"},  {"Finn", "ie"},
    {"Gita", "in"},   {"Hugo", "fr"}, {"Ines", "pt"},  {"Jonas", "de"}, {"Kaya", "tr"},  {"Leo", "it"},
    {"Mei", "cn"},    {"Nils", "se"}, {"Olga", "pl"},  {"Pablo", "es"}, {"Rosa", "it"},  {"Quinn", "us"},
    {"Tara", "in"},   {"Sami", "fi"}, {"Vera", "cz"},  {"Umar", "sa"},  {"Xenia", "gr"}, {"Wim", "nl"},
    {"Yuki", "jp"},   {"Arun", "th"}, {"Zoe", "gb"},   {"Budi", "id"},  {"Carla", "br"}, {"Dara", "ie"},
};
static_assert(std::size(robots) == last_robot - first_robot + 1);

constexpr int free_heads = 10;  // that everybody owns, from 10001 on; odd ones are boys
constexpr int experience_step = 60;

/// All pieces for this figure that sit in this place only.
std::vector<int> piecesFor(const World& world, const std::string& place, int gender) {
    std::vector<int> pieces;
    for (const Tables::Json& row : world.tables.rows("07_1_AvatarParts"))
        if (row.at("Type") == Tables::Json::array({place}) && !row.at(gender == boy ? "SlotsBoy" : "SlotsGirl").empty())
            pieces.push_back(row.at("ID"));
    return pieces;
}

/// Every robot has a look of his own, and keeps it.
void dressRobot(World& world, int number, int gender) {
    const std::int64_t uid = first_robot + number;
    if (!dressOf(world, uid).empty()) return;
    const auto wear = [&](int item) {
        giveItems(world, uid, item, 1);
        changeDress(world, uid, item, true);
    };
    constexpr int one_in_dolls = 10;
    if (number % one_in_dolls == one_in_dolls - 1) return wear(dolls.first + number / one_in_dolls);
    constexpr const char* always[] = {"hair", "top", "trousers", "shoes"};
    constexpr const char* sometimes[] = {"head", "face", "Necklace", "hand", "back"};
    const auto choose = [&](const char* place) {
        const std::vector<int> pieces = piecesFor(world, place, gender);
        if (!pieces.empty()) wear(pieces[static_cast<size_t>(number) % pieces.size()]);
    };
    for (const char* place : always) choose(place);
    choose(sometimes[static_cast<size_t>(number) % std::size(sometimes)]);
}

}  // namespace

int propOfRobot(std::int64_t uid) {
    const auto all = Game::all_props();
    return all[static_cast<size_t>(uid - first_robot) % all.size()].kind;
}

void makeRobots(World& world) {
    Database::Transaction transaction(world.database);
    for (int i = 0; i < static_cast<int>(std::size(robots)); ++i) {
        const int head = (i + 1) % free_heads;
        world.database.run(
            "INSERT OR IGNORE INTO accounts (uid, name, gender, head, country, created, coins, diamonds, exp, stars, "
            "played, won, longest_streak, highest_rank, highest_score, charm, wealth) "
            "VALUES (?, ?, ?, ?, ?, ?, 5000, 100, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
            first_robot + i, robots[i].name, head % 2 + 1, 10001 + head, robots[i].country, world.seconds(),
            i * experience_step, 3 * i, 10 + 4 * i, 5 + 2 * i, 2 + i / 5, static_cast<int>(std::size(robots)) - i,
            3000 + 100 * i, 300 + 20 * i, 600 + 30 * i);
        dressRobot(world, i, head % 2 + 1);
    }
    transaction.keep();
}

void scoreRobots(World& world, std::int64_t season_start) {
    // Primes scatter them, so that each board of each season has an order of its own.
    world.database.run(
        "INSERT OR IGNORE INTO seasons (uid, start, exp, coins, charm, wealth) SELECT uid, ?1, exp, "
        "(uid * 37 + ?2) % 101 * 40 + 100, (uid * 53 + ?2) % 97 * 3 + 5, (uid * 71 + ?2) % 89 * 6 + 5 "
        "FROM accounts WHERE uid BETWEEN ?3 AND ?4",
        season_start, season_start / day_seconds, first_robot, last_robot);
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
