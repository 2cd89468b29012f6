/*
 * Works out the current season from the world's clock and keeps one row of scores for each player
 * and season start. Nothing has to run when a month turns: the first booking afterwards creates
 * the new rows, and the old ones stay to be read as last season. `seasonRecord` joins the rows of
 * both months with the experience on the player's card.
 */
#include "localserver/players/seasons.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"

namespace localserver {
namespace {

using namespace std::chrono;

constexpr year_month first_season = 2022y / January;

// Midnight UTC on the first of the month; this number is also the key of a season's rows.
std::int64_t startOf(year_month month) {
    return duration_cast<seconds>(sys_days(month / 1).time_since_epoch()).count();
}

}  // namespace

SeasonTimes currentSeason(const World& world) {
    const year_month_day today(floor<days>(sys_seconds(seconds(world.seconds()))));
    const year_month month = today.year() / today.month();
    // With 12 rows in the table, March 2023 is 14 months on, and 14 % 12 + 1 gives season 3. The
    // table needs at least one row, and the clock should not stand before the first season.
    const int passed = static_cast<int>((month - first_season).count());
    const int seasons = static_cast<int>(world.tables.rows("13_SeasonReward").size());
    return {passed % seasons + 1, startOf(month - months(1)), startOf(month), startOf(month + months(1))};
}

void bookSeason(World& world, std::int64_t uid, SeasonScore score, std::int64_t amount) {
    // In the order of `SeasonScore`, whose value is the index: a new score needs its statement in
    // the same place.
    static constexpr const char* statements[] = {
        "UPDATE seasons SET exp = max(exp, ?3) WHERE uid = ?1 AND start = ?2",
        "UPDATE seasons SET coins = coins + ?3 WHERE uid = ?1 AND start = ?2",
        "UPDATE seasons SET charm = charm + ?3 WHERE uid = ?1 AND start = ?2",
        "UPDATE seasons SET wealth = wealth + ?3 WHERE uid = ?1 AND start = ?2",
    };
    const std::int64_t start = currentSeason(world).start;
    // Comes before the insert below, because a robot's empty row would keep his scattered scores
    // out. Repeating it is harmless, as existing rows are ignored.
    scoreRobots(world, start);
    // An UPDATE without a row would silently lose the amount.
    world.database.run("INSERT OR IGNORE INTO seasons (uid, start) VALUES (?, ?)", uid, start);
    world.database.run(statements[static_cast<size_t>(score)], uid, start, amount);
}

::Season::GameSeasonRcd seasonRecord(World& world, std::int64_t uid) {
    const SeasonTimes season = currentSeason(world);
    const auto read = [&](std::int64_t start) {
        return world.database.run("SELECT exp, coins, charm, wealth, received FROM seasons WHERE uid = ? AND start = ?",
                                  uid, start);
    };
    ::Season::GameSeasonRcd record;
    record.set_season_id(season.id);
    const int now = cardOf(world, uid).value().level_info().exp();
    record.set_latest_highest_exp(now);
    if (const auto rows = read(season.start); !rows.empty()) {
        // Experience can fall during a season, and the row remembers the higher value. Without a
        // row, today's experience stands.
        record.set_latest_highest_exp(std::max(now, static_cast<int>(rows[0].number(0))));
        record.set_latest_coin_balance(static_cast<int>(rows[0].number(1)));
        record.set_latest_charm(rows[0].number(2));
        record.set_latest_wealth(rows[0].number(3));
    }
    // A player without a row last season keeps the message's default values here.
    if (const auto rows = read(season.last_start); !rows.empty()) {
        record.set_last_highest_exp(static_cast<int>(rows[0].number(0)));
        record.set_is_received(static_cast<int>(rows[0].number(4)));
    }
    return record;
}

}  // namespace localserver
