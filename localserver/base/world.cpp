/*
 * Sets up the state that the services share: the SQLite file with its tables and indexes, the game
 * tables and the token secret. The constructor's order carries the weight, as the database has to
 * be open and its schema in place before the tokens look for their secret. Schema statements run
 * at each start and leave alone what exists already. A failure in any of these steps throws, so no
 * half-made World is left. The file also holds the log function that prints to standard output.
 */
#include "localserver/base/world.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

namespace localserver {
namespace {

/// Items carry the numbers of the item table: props, fragments, frames, medals, heads, dolls, clothes, map pieces.
constexpr const char* schema[] = {
    "CREATE TABLE IF NOT EXISTS server (name TEXT PRIMARY KEY, value TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS accounts (uid INTEGER PRIMARY KEY, name TEXT NOT NULL, gender INTEGER NOT NULL, "
    "avatar TEXT NOT NULL DEFAULT '', frame INTEGER NOT NULL DEFAULT 0, head INTEGER NOT NULL, country TEXT NOT NULL, "
    "created INTEGER NOT NULL, login_method INTEGER NOT NULL DEFAULT 2, coins INTEGER NOT NULL, "
    "diamonds INTEGER NOT NULL, wool REAL NOT NULL DEFAULT 0, exp INTEGER NOT NULL DEFAULT 0, "
    "stars INTEGER NOT NULL DEFAULT 0, played INTEGER NOT NULL DEFAULT 0, won INTEGER NOT NULL DEFAULT 0, "
    "streak INTEGER NOT NULL DEFAULT 0, longest_streak INTEGER NOT NULL DEFAULT 0, "
    "highest_rank INTEGER NOT NULL DEFAULT 0, highest_score INTEGER NOT NULL DEFAULT 0, "
    "charm INTEGER NOT NULL DEFAULT 0, wealth INTEGER NOT NULL DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, uid INTEGER NOT NULL)",
    "CREATE TABLE IF NOT EXISTS network_accounts (id INTEGER PRIMARY KEY, network INTEGER NOT NULL, "
    "name TEXT NOT NULL COLLATE NOCASE, picture INTEGER NOT NULL, gender INTEGER NOT NULL, "
    "uid INTEGER NOT NULL DEFAULT 0, UNIQUE (network, name))",
    "CREATE TABLE IF NOT EXISTS orders (number TEXT PRIMARY KEY, uid INTEGER NOT NULL, goods INTEGER NOT NULL, "
    "time INTEGER NOT NULL, present TEXT NOT NULL, told INTEGER NOT NULL DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS films (id INTEGER PRIMARY KEY, uid INTEGER NOT NULL, advert INTEGER NOT NULL, "
    "begun INTEGER NOT NULL, booked INTEGER NOT NULL DEFAULT 0)",
    "CREATE TABLE IF NOT EXISTS items (uid INTEGER NOT NULL, item INTEGER NOT NULL, count INTEGER NOT NULL, "
    // The second in which a lent item goes back; -1 for what is the player's own.
    "ends INTEGER NOT NULL DEFAULT -1, PRIMARY KEY (uid, item))",
    "CREATE TABLE IF NOT EXISTS seasons (uid INTEGER NOT NULL, start INTEGER NOT NULL, exp INTEGER NOT NULL DEFAULT 0, "
    "coins INTEGER NOT NULL DEFAULT 0, charm INTEGER NOT NULL DEFAULT 0, wealth INTEGER NOT NULL DEFAULT 0, "
    "received INTEGER NOT NULL DEFAULT 1, PRIMARY KEY (uid, start))",
    "CREATE TABLE IF NOT EXISTS dress (uid INTEGER NOT NULL, place TEXT NOT NULL, item INTEGER NOT NULL, "
    "PRIMARY KEY (uid, place))",
    "CREATE TABLE IF NOT EXISTS friends (uid INTEGER NOT NULL, other INTEGER NOT NULL, since INTEGER NOT NULL, "
    "PRIMARY KEY (uid, other))",
    "CREATE TABLE IF NOT EXISTS opponents (uid INTEGER NOT NULL, other INTEGER NOT NULL, time INTEGER NOT NULL, "
    "PRIMARY KEY (uid, other))",
    "CREATE TABLE IF NOT EXISTS messages (id INTEGER PRIMARY KEY AUTOINCREMENT, sender INTEGER NOT NULL, "
    "receiver INTEGER NOT NULL, time INTEGER NOT NULL, type INTEGER NOT NULL, content TEXT NOT NULL)",
    "CREATE TABLE IF NOT EXISTS payouts (id INTEGER PRIMARY KEY, uid INTEGER NOT NULL, wool INTEGER NOT NULL, "
    "dollars INTEGER NOT NULL, time INTEGER NOT NULL, "
    // How a payout will end, and whether it has.
    "outcome INTEGER NOT NULL DEFAULT 4, settled INTEGER NOT NULL DEFAULT 0)",
    // What a service remembers about a player: days signed in, renames, the tutorial's step.
    "CREATE TABLE IF NOT EXISTS notes (uid INTEGER NOT NULL, name TEXT NOT NULL, value INTEGER NOT NULL, "
    "PRIMARY KEY (uid, name))",
};

/// For what is asked at every call, or of a table that anybody can make longer.
constexpr const char* indexes[] = {
    "CREATE INDEX IF NOT EXISTS untold_orders_of ON orders (uid, time) WHERE told = 0",
    "CREATE INDEX IF NOT EXISTS films_of ON films (uid)",
    "CREATE INDEX IF NOT EXISTS messages_to ON messages (receiver)",
    "CREATE INDEX IF NOT EXISTS network_accounts_of ON network_accounts (uid)",
    "CREATE INDEX IF NOT EXISTS lent_items ON items (ends) WHERE ends >= 0",
    "CREATE INDEX IF NOT EXISTS open_payouts ON payouts (time) WHERE settled = 0",
    "CREATE INDEX IF NOT EXISTS experienced ON accounts (exp DESC, uid) WHERE exp > 0",
};

// Returns its own argument so that it can stand in the constructor's initialiser list, between
// opening the database and its first use. The try covers the whole function: an error from any
// statement comes out with the hint about an older file added to it.
Database& prepared(Database& database) try {
    // IF NOT EXISTS looks at a table's name only. A column added to the schema above therefore
    // doesn't reach a file that already has the table; new files get it, old ones need an ALTER
    // TABLE.
    for (const char* statement : schema) database.run(statement);
    // Indexes come after all tables because they name their columns. Here a file with older tables
    // can fail, when an index asks for a column that its table lacks. Those with a WHERE hold just
    // the matching rows, and SQLite uses them only for queries whose own condition implies it,
    // such as told = 0.
    for (const char* statement : indexes) database.run(statement);
    return database;
} catch (const std::exception& error) {
    throw std::runtime_error(std::string(error.what()) +
                             "\nAn older server may have made this file. Without it a new one is made.");
}

}  // namespace

// Members are initialised in the order of their declaration in the class, not of this list:
// database, tables, tokens, then clock. Moving `tokens` before `database` there would use a
// database that isn't constructed yet. The functions `push`, `reply` and `connected` stay empty
// here, and calling one before it is set throws std::bad_function_call; the pointers to matches,
// halls and voices start as null.
World::World(const std::string& data_folder, const std::string& tables_folder, Clock time)
    : database(data_folder + "/server.sqlite"),
      tables(tables_folder),
      tokens(prepared(database)),
      clock(std::move(time)) {}

void log(const std::string& line) {
    constexpr size_t longest_line = 300;
    // A line of 1000 bytes shows its first 300, a shorter one comes out whole. The time is the
    // machine's local time and not the World's clock.
    fmt::print("{:%H:%M:%S} {}\n", fmt::localtime(std::time(nullptr)), std::string_view(line).substr(0, longest_line));
    // Into a file or pipe, standard output is buffered in blocks; without the flush, the last
    // lines before a crash would be missing.
    std::fflush(stdout);
}

}  // namespace localserver
