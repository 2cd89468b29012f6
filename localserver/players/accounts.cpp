/*
 * Keeps the players' accounts in the database: who they are, what they own, and small named
 * numbers about them. A device leads to its account, which is made with its welcome gifts when the
 * device is new. Profiles, cards and balances are all cut from one reading of the account's row.
 * Whatever is taken is checked and subtracted in a single statement, and the number of changed
 * rows tells whether it worked. Sessions rest on a note: it holds the second of the latest token,
 * from which that token can be made again and compared.
 */
#include "localserver/players/accounts.h"

#include <algorithm>
#include <cctype>

#include "localserver/players/items.h"
#include "localserver/players/overdue.h"

namespace localserver {
namespace {

constexpr std::int64_t first_uid = 10001;
constexpr int welcome_coins = 2000;
constexpr int welcome_diamonds = 100;
// Enough to try cashing out, and making boosters.
constexpr int welcome_wool = 5000;
constexpr int duck_piece = 2102, welcome_pieces = 12;
// Something to wear at once, for a week.
constexpr int wizard_hat = 14008;
// In seconds, 604800 of them, like the times that the world's clock gives here.
constexpr std::int64_t week = 7 * 24 * 3600;
constexpr int first_head = 10001;  // odd heads are boys, even ones girls
/// What these two wear on their portraits; the rest is the plain figure's own.
constexpr int headphones = 14002, beanie = 14001;

/// Some devices tell their owner's name before a dot: he is called so until he chooses a name himself.
std::string nameFrom(const std::string& device, std::int64_t number) {
    const std::size_t dot = device.find('.');
    // One to fifteen letters, digits, hyphens or underscores before the first dot make a name:
    // "red-fox.local" gives "red-fox". A leading dot, a space or a longer name gives "Player7" for
    // the seventh number. The characters are taken as unsigned, because isalnum is undefined for
    // negative values.
    const bool named = dot != std::string::npos && dot > 0 && dot <= 15 &&
                       std::all_of(device.begin(), device.begin() + static_cast<std::ptrdiff_t>(dot),
                                   [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
    return named ? device.substr(0, dot) : "Player" + std::to_string(number);
}

std::int64_t makeAccount(World& world, const std::string& device, const std::string& country) {
    // The maximum over an empty table is still one row, holding NULL, so the row can be read
    // without a check.
    const std::int64_t last = world.database.run("SELECT max(uid) FROM accounts")[0].number(0);
    // Never below first_uid. After 10005 comes 10006, whose number for a default name is 6.
    const std::int64_t uid = std::max(last + 1, first_uid);
    // Decides the portrait and the headwear too: gender 1 gets head 10001, and gender 2 gets
    // 10002.
    const int gender = world.draw(boy, girl);
    world.database.run(
        "INSERT INTO accounts (uid, name, gender, head, country, created, coins, diamonds, wool) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
        uid, nameFrom(device, uid - first_uid + 1), gender, first_head + gender - 1, country, world.seconds(),
        welcome_coins, welcome_diamonds, welcome_wool);
    giveItems(world, uid, duck_piece, welcome_pieces);
    lendItem(world, uid, wizard_hat, week);
    const int headwear = gender == boy ? headphones : beanie;
    giveItems(world, uid, headwear, 1);
    changeDress(world, uid, headwear, true);
    return uid;
}

}  // namespace

std::int64_t accountOf(World& world, const std::string& device, const std::string& country) {
    const auto known = world.database.run("SELECT uid FROM devices WHERE device = ?", device);
    // A known device keeps its account, so the country counts only on the first call.
    if (!known.empty()) return known[0].number(0);
    const std::int64_t uid = makeAccount(world, device, country);
    world.database.run("INSERT INTO devices (device, uid) VALUES (?, ?)", device, uid);
    return uid;
}

bool accountExists(World& world, std::int64_t uid) {
    return !world.database.run("SELECT 1 FROM accounts WHERE uid = ?", uid).empty();
}

std::optional<Common::UserInfo> userOf(World& world, std::int64_t uid) {
    // The numbers in row.text, row.number and row.real below are places in this list. A column put
    // in the middle shifts all that follow, so new ones belong at the end.
    const auto rows = world.database.run(
        "SELECT name, gender, avatar, frame, head, country, created, exp, coins, diamonds, wool, stars, streak, "
        "longest_streak, played, won, highest_rank, highest_score, charm, wealth FROM accounts WHERE uid = ?",
        uid);
    if (rows.empty()) return std::nullopt;
    const Database::Row& row = rows[0];

    Common::UserInfo user;
    Common::UserBasicInfo& card = *user.mutable_basic_info();
    card.set_uid(uid);
    card.set_nick_name(row.text(0));
    card.set_gender(static_cast<std::int32_t>(row.number(1)));
    card.set_avatar(row.text(2));
    card.set_avatar_frame(static_cast<std::int32_t>(row.number(3)));
    card.set_game_doll(static_cast<std::int32_t>(row.number(4)));
    card.set_country(row.text(5));
    card.set_show_id(std::to_string(uid));
    card.set_register_tms(row.number(6));
    card.mutable_level_info()->set_exp(static_cast<std::int32_t>(row.number(7)));

    Common::BalanceInfo& balance = *user.mutable_extend_info()->mutable_balance_status();
    balance.set_user_coin(static_cast<std::int32_t>(row.number(8)));
    balance.set_user_diamond(static_cast<std::int32_t>(row.number(9)));
    // Wool is read as a fraction, while coins and diamonds are whole numbers.
    balance.set_user_wool(row.real(10));

    Common::GameInfo& games = *user.mutable_extend_info()->mutable_game_status();
    games.set_starts_earned(static_cast<std::int32_t>(row.number(11)));
    games.set_current_win_streak(static_cast<std::int32_t>(row.number(12)));
    games.set_longest_win_streak(static_cast<std::int32_t>(row.number(13)));
    const std::int64_t played = row.number(14);
    games.set_game_played(static_cast<std::int32_t>(played));
    // Three wins in four games give 0.75. Without any game the rate is 0, which also avoids
    // dividing by zero.
    games.set_game_win_rate(played ? static_cast<float>(row.number(15)) / static_cast<float>(played) : 0);
    games.set_highest_rank(static_cast<std::int32_t>(row.number(16)));
    games.set_highest_score(static_cast<std::int32_t>(row.number(17)));
    games.set_charm(row.number(18));
    games.set_wealth(row.number(19));
    return user;
}

std::optional<Common::UserInfo> userFor(World& world, std::int64_t viewer, std::int64_t uid) {
    auto user = userOf(world, uid);
    // Only the owner is told the balance; other viewers get the rest of the profile.
    if (user && viewer != uid) user->mutable_extend_info()->clear_balance_status();
    return user;
}

std::optional<Common::UserBasicInfo> cardOf(World& world, std::int64_t uid) {
    const auto user = userOf(world, uid);
    if (!user) return std::nullopt;
    return user->basic_info();
}

Common::BalanceInfo balanceOf(World& world, std::int64_t uid) {
    // The account has to exist: value() throws std::bad_optional_access for an unknown uid.
    return userOf(world, uid).value().extend_info().balance_status();
}

bool take(World& world, std::int64_t uid, Currency currency, double amount) {
    // Picked by the number of the currency, so the order has to be that of the enum. The balance
    // is tested inside the update, which leaves no gap between looking and taking: with 50 coins
    // and a price of 60, no row matches and nothing changes.
    static constexpr const char* statements[] = {
        "UPDATE accounts SET coins = coins - ?2 WHERE uid = ?1 AND coins >= ?2",
        "UPDATE accounts SET diamonds = diamonds - ?2 WHERE uid = ?1 AND diamonds >= ?2",
        "UPDATE accounts SET wool = wool - ?2 WHERE uid = ?1 AND wool >= ?2",
    };
    // Taking a negative amount would add to the balance.
    if (amount < 0) return false;
    world.database.run(statements[static_cast<size_t>(currency)], uid, amount);
    // False means too little money or no such account; the two are not told apart.
    return world.database.changes() == 1;
}

// Coins and diamonds stop at the largest 32-bit number, and what goes beyond is lost. Wool has no
// such limit. For an unknown uid nothing happens.
void give(World& world, std::int64_t uid, Currency currency, double amount) {
    // Balances travel as 32-bit numbers.
    static constexpr const char* statements[] = {
        "UPDATE accounts SET coins = min(coins + ?2, 2147483647) WHERE uid = ?1",
        "UPDATE accounts SET diamonds = min(diamonds + ?2, 2147483647) WHERE uid = ?1",
        "UPDATE accounts SET wool = wool + ?2 WHERE uid = ?1",
    };
    world.database.run(statements[static_cast<size_t>(currency)], uid, amount);
}

std::int64_t itemsOf(World& world, std::int64_t uid, std::int64_t item) {
    const auto rows = world.database.run("SELECT count FROM items WHERE uid = ? AND item = ?", uid, item);
    return rows.empty() ? 0 : rows[0].number(0);
}

// All or nothing: with 3 pieces and 5 wanted, none are taken. A row that falls to 0 stays in the
// table, and itemsBetween leaves it out.
bool takeItems(World& world, std::int64_t uid, std::int64_t item, std::int64_t count) {
    if (count < 0) return false;
    world.database.run("UPDATE items SET count = count - ?3 WHERE uid = ?1 AND item = ?2 AND count >= ?3", uid, item,
                       count);
    return world.database.changes() == 1;
}

// An item that already has a row gains the count, up to the 32-bit limit, and its ends becomes -1
// whatever it was before.
void giveItems(World& world, std::int64_t uid, std::int64_t item, std::int64_t count) {
    world.database.run(
        "INSERT INTO items (uid, item, count) VALUES (?1, ?2, ?3) "
        "ON CONFLICT (uid, item) DO UPDATE SET count = min(count + ?3, 2147483647), ends = -1",
        uid, item, count);
}

// Pairs of item and count in rising order of item; first and last are both included.
std::vector<std::pair<int, int>> itemsBetween(World& world, std::int64_t uid, int first, int last) {
    std::vector<std::pair<int, int>> items;
    for (const Database::Row& row : world.database.run(
             "SELECT item, count FROM items WHERE uid = ? AND item BETWEEN ? AND ? AND count > 0 ORDER BY item", uid,
             first, last))
        items.emplace_back(row.number(0), row.number(1));
    return items;
}

std::int64_t note(World& world, std::int64_t uid, const std::string& name, std::int64_t otherwise) {
    const auto rows = world.database.run("SELECT value FROM notes WHERE uid = ? AND name = ?", uid, name);
    // The fallback is only for a note that was never set; a stored 0 comes back as 0.
    return rows.empty() ? otherwise : rows[0].number(0);
}

void setNote(World& world, std::int64_t uid, const std::string& name, std::int64_t value) {
    world.database.run("INSERT OR REPLACE INTO notes (uid, name, value) VALUES (?, ?, ?)", uid, name, value);
}

std::string makeSessionToken(World& world, std::int64_t uid) {
    // The clock goes on, and both have to name the same second.
    const std::int64_t now = world.seconds();
    // Overwrites the second of the token before, so that only the latest one opens a session.
    setNote(world, uid, "session", now);
    return world.tokens.make(TokenKind::socket, uid, now);
}

bool opensSession(World& world, std::int64_t uid, const std::string& token) {
    // The token has to be valid now and also be the latest one. After tokens made at seconds 100
    // and 200 the note says 200, so the first no longer matches, even if it is still valid by
    // itself.
    return world.tokens.valid(token, TokenKind::socket, uid, world.seconds()) &&
           token == world.tokens.make(TokenKind::socket, uid, note(world, uid, "session"));
}

}  // namespace localserver
