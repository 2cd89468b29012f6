/*
 * Answers what a player may use or wear of the things he owns: heads, props, dolls, clothes,
 * medals and map pieces. Ownership comes from the item counts, while choices, medal seasons and
 * placed pieces are notes kept under a name. Clothing has its own table with one row per place,
 * which wear overwrites and dressOf reads. The game's tables tell which places a piece covers and
 * which pieces make up a map.
 */
#include "localserver/players/items.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>

#include "localserver/players/robots.h"
#include "protocol/common/game_common.pb.h"

namespace localserver {
namespace {

using namespace std::chrono;

// The place of a doll, beside the places of clothes. Putting on clothes sets it to 0.
constexpr const char* whole_figure = "avatar";

// An item of 0 marks an empty place. The row stays, so dressOf returns such places too.
void wear(World& world, std::int64_t uid, const std::string& place, int dress) {
    world.database.run("INSERT OR REPLACE INTO dress (uid, place, item) VALUES (?, ?, ?)", uid, place, dress);
}

std::string medalNote(std::int64_t medal) {
    return "season of medal " + std::to_string(medal);
}

// Rounds down to the day and then drops it: second 2700000 is in 1 February 1970 and gives
// February 1970, for which startOf returns 2678400. All of it is in UTC.
year_month monthOf(std::int64_t second) {
    const year_month_day day(floor<days>(sys_seconds(seconds(second))));
    return day.year() / day.month();
}

std::int32_t startOf(year_month month) {
    return static_cast<std::int32_t>(duration_cast<seconds>(sys_days(month / 1).time_since_epoch()).count());
}

bool canPlay(World& world, std::int64_t uid, const Tables::Json& prop) {
    return prop.at("free") == 1 || itemsOf(world, uid, prop.at("ID")) > 0;
}

}  // namespace

bool ownsHead(World& world, std::int64_t uid, std::int64_t head) {
    const std::vector<int> free = world.tables.define(11002).at(0);
    // The range check keeps an owned item of another kind, such as prop 101, from passing as a
    // head.
    const bool isHead = heads.has(head) || dolls.has(head);
    return std::ranges::find(free, head) != free.end() || (isHead && itemsOf(world, uid, head) > 0);
}

std::int64_t matchPropOf(World& world, std::int64_t uid) {
    if (isRobot(uid)) return propOfRobot(uid);
    constexpr std::int64_t free_prop = GameCommon::PkBomb;
    // The note outlives the stock: when the chosen prop runs out the free one is returned, and the
    // choice counts again once the player has more of it.
    const std::int64_t chosen = note(world, uid, "match prop", free_prop);
    const Tables::Json* row = world.tables.row("01_Prop", chosen);
    return row && canPlay(world, uid, *row) ? chosen : free_prop;
}

RetCode chooseMatchProp(World& world, std::int64_t uid, std::int64_t prop) {
    const Tables::Json* row = world.tables.row("01_Prop", prop);
    if (!row) return CommonRsp::RequestReject;
    if (!canPlay(world, uid, *row)) return CommonRsp::CommonErrorDoNotOwnThisProps;
    setNote(world, uid, "match prop", prop);
    return CommonRsp::Success;
}

std::vector<std::string> placesOf(const World& world, int piece) {
    const Tables::Json* row = world.tables.row("07_1_AvatarParts", piece);
    return row ? row->at("Type").get<std::vector<std::string>>() : std::vector<std::string>();
}

std::map<std::string, int> dressOf(World& world, std::int64_t uid) {
    std::map<std::string, int> dress;
    for (const Database::Row& row : world.database.run("SELECT place, item FROM dress WHERE uid = ?", uid))
        dress[row.text(0)] = static_cast<int>(row.number(1));
    return dress;
}

void undress(World& world, std::int64_t uid) {
    world.database.run("DELETE FROM dress WHERE uid = ?", uid);
}

void dressAs(World& world, std::int64_t uid, const std::map<std::string, int>& dress) {
    // The comparison includes places that hold 0, so a dress that differs only in these is written
    // anew.
    if (dressOf(world, uid) == dress) return;
    // Everything goes first, since wear replaces single places and would leave pieces in those
    // that the new dress does not name.
    undress(world, uid);
    for (const auto& [place, item] : dress) wear(world, uid, place, item);
}

// A doll changes only its own place, so the clothes stay stored beneath it and are there again
// when it comes off.
bool changeDress(World& world, std::int64_t uid, int dress, bool on) {
    if (dolls.has(dress)) {
        wear(world, uid, whole_figure, on ? dress : 0);
        return true;
    }
    const std::vector<std::string> places = placesOf(world, dress);
    if (on) {
        wear(world, uid, whole_figure, 0);
        // What sits there now goes off everywhere, also where the new piece does not reach.
        const std::map<std::string, int> before = dressOf(world, uid);
        // If an old piece covers places a and b and the new one only a, both are set to 0 here and
        // a is then filled below. In the other order this would wipe the new piece from a.
        for (const std::string& place : places)
            if (const auto old = before.find(place); old != before.end())
                for (const std::string& freed : placesOf(world, old->second)) wear(world, uid, freed, 0);
    }
    for (const std::string& place : places) wear(world, uid, place, on ? dress : 0);
    return !places.empty();
}

void noteMedal(World& world, std::int64_t uid, std::int64_t medal, std::int64_t season_start) {
    setNote(world, uid, medalNote(medal), season_start);
}

// The season's number follows from the medal's place in its range, so 3003 gives season 3. Its
// start and end are the first seconds of the noted month and of the next; without a note the
// second is 0, which gives January 1970.
std::vector<Common::UserMedal> medalsOf(World& world, std::int64_t uid) {
    std::vector<Common::UserMedal> result;
    for (const auto& [medal, count] : itemsIn(world, uid, medals)) {
        const year_month season = monthOf(note(world, uid, medalNote(medal)));
        Common::UserMedal& entry = result.emplace_back();
        entry.set_medal_id(medal);
        entry.set_season_id(medal - medals.first + 1);
        entry.set_season_start(startOf(season));
        entry.set_next_season_start(startOf(season + months(1)));
    }
    return result;
}

bool placed(World& world, std::int64_t uid, int piece) {
    return note(world, uid, "placed " + std::to_string(piece)) != 0;
}

std::vector<int> completeMaps(World& world, std::int64_t uid) {
    std::vector<int> maps;
    for (const Tables::Json& map : world.tables.rows("15_map")) {
        const auto pieces = map.at("fragments").get<std::vector<int>>();
        // A map whose list of pieces is empty counts as complete.
        if (std::ranges::all_of(pieces, [&](int piece) { return placed(world, uid, piece); }))
            maps.push_back(map.at("ID"));
    }
    return maps;
}

}  // namespace localserver
