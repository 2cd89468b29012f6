#include "localserver/players/robots.h"

#include <algorithm>
#include <nlohmann/json.hpp>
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

/// Girls and boys by turns, as their looks come.
constexpr Robot robots[] = {
    {"Amelie", "fr"}, {"Ben", "us"},  {"Clara", "de"}, {"Diego", "mx"}, {"Elif", "tr"},  {"Finn", "ie"},
    {"Gita", "in"},   {"Hugo", "fr"}, {"Ines", "pt"},  {"Jonas", "de"}, {"Kaya", "tr"},  {"Leo", "it"},
    {"Mei", "cn"},    {"Nils", "se"}, {"Olga", "pl"},  {"Pablo", "es"}, {"Rosa", "it"},  {"Quinn", "us"},
    {"Tara", "in"},   {"Sami", "fi"}, {"Vera", "cz"},  {"Umar", "sa"},  {"Xenia", "gr"}, {"Wim", "nl"},
    {"Yuki", "jp"},   {"Arun", "th"}, {"Zoe", "gb"},   {"Budi", "id"},  {"Carla", "br"}, {"Dara", "ie"},
};
static_assert(std::size(robots) == last_robot - first_robot + 1);

constexpr int experience_step = 60;

/// A portrait and a doll who are the same person, and none of those whom newcomers are. Boys have odd heads.
struct Look {
    int head;
    int skin;  // 0 is the plain figure's own
    std::vector<int> pieces;
};
const Look looks[] = {
    {10010, 0, {14015, 14021, 14041}},  // heart shades
    {10003, 3, {14014, 14038}},         // curls
    {10008, 0, {14018, 14007, 14038}},  // flowers on ginger braids
    {10011, 4, {14019, 14020, 14037}},  // round glasses
    {10016, 0, {14017, 14010, 14042}},  // a strawberry
    {10007, 1, {14019, 14006, 14039}},  // a star cap
    {10004, 2, {14013, 14003, 14041}},  // pigtails and a bow
    {10009, 0, {14019, 14005, 14040}},  // a frog
};
const Look& lookOf(int number) {
    return looks[static_cast<size_t>(number) % std::size(looks)];
}
int genderOf(const Look& look) {
    return look.head % 2 == 1 ? boy : girl;
}

/// All pieces for this figure that sit in this place only.
std::vector<int> piecesFor(const World& world, const std::string& place, int gender) {
    std::vector<int> pieces;
    for (const Tables::Json& row : world.tables.rows("07_1_AvatarParts"))
        if (row.at("Type") == Tables::Json::array({place}) && !row.at(gender == boy ? "SlotsBoy" : "SlotsGirl").empty())
            pieces.push_back(row.at("ID"));
    return pieces;
}

/// What a portrait does not show is every robot's own.
std::map<std::string, int> dressOfRobot(const World& world, int number) {
    const Look& look = lookOf(number);
    std::vector<int> worn = look.pieces;
    // Different for all who share a look.
    const auto order = static_cast<size_t>(number);
    const size_t own = order % std::size(looks) + order / std::size(looks);
    for (const char* place : {"trousers", "shoes", number % 2 == 0 ? "hand" : "back"}) {
        const std::vector<int> pieces = piecesFor(world, place, genderOf(look));
        if (!pieces.empty()) worn.push_back(pieces[own % pieces.size()]);
    }
    std::map<std::string, int> dress;
    if (look.skin > 0) dress["skin"] = look.skin;
    for (const int piece : worn)
        for (const std::string& place : placesOf(world, piece)) dress[place] = piece;
    return dress;
}

}  // namespace

int propOfRobot(std::int64_t uid) {
    const auto all = Game::all_props();
    return all[static_cast<size_t>(uid - first_robot) % all.size()].kind;
}

void makeRobots(World& world) {
    Database::Transaction transaction(world.database);
    for (int i = 0; i < static_cast<int>(std::size(robots)); ++i) {
        const Look& look = lookOf(i);
        world.database.run(
            "INSERT OR IGNORE INTO accounts (uid, name, gender, head, country, created, coins, diamonds, exp, stars, "
            "played, won, longest_streak, highest_rank, highest_score, charm, wealth) "
            "VALUES (?, ?, ?, ?, ?, ?, 5000, 100, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
            first_robot + i, robots[i].name, genderOf(look), look.head, robots[i].country, world.seconds(),
            i * experience_step, 3 * i, 10 + 4 * i, 5 + 2 * i, 2 + i / 5, static_cast<int>(std::size(robots)) - i,
            3000 + 100 * i, 300 + 20 * i, 600 + 30 * i);
        dressAs(world, first_robot + i, dressOfRobot(world, i));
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
    int experience = 0;
    for (const std::int64_t uid : players) experience += cardOf(world, uid).value().level_info().exp();
    experience /= static_cast<int>(players.size());

    // They stand in the order of their own.
    constexpr int reach = 2, highest = static_cast<int>(std::size(robots)) - 1 - reach;
    std::vector<std::int64_t> near(2 * reach + 1);
    std::iota(near.begin(), near.end(), first_robot + std::clamp(experience / experience_step, reach, highest) - reach);
    std::ranges::shuffle(near, world.random);
    near.resize(count);
    return near;
}

}  // namespace localserver
