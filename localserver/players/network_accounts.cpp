/*
 * Keeps accounts of social networks in a table of its own and ties them to players. logInTo finds
 * or makes an account by network and name, tokenOf gives the client a proof of it, and accountWith
 * turns that proof back into the account. tie then connects the account with a player and updates
 * the player's card. Accounts read from the table pass through firstOf, which depends on the order
 * of the selected columns.
 */
#include "localserver/players/network_accounts.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/names/names.h"
#include "localserver/players/accounts.h"

namespace localserver {
namespace {

// Counted after trimming, so letters that take several bytes in UTF-8 use it up faster.
constexpr size_t longest_log_in = 40;  // in bytes
constexpr int pictures = 6;

// Whatever is not Facebook counts as Google, so check with isNetwork before.
TokenKind kindOf(Sso::LoginMethodType network) {
    return network == Sso::LmtFacebook ? TokenKind::facebook : TokenKind::google;
}

// Expects id, network, name, picture, gender and uid in this order. The picture is stored as a
// number and becomes an address here: 3 ends in photo-03.png.
std::optional<NetworkAccount> firstOf(const World& world, const std::vector<Database::Row>& rows) {
    if (rows.empty()) return std::nullopt;
    const Database::Row& row = rows[0];
    return NetworkAccount{.id = row.number(0),
                          .network = static_cast<Sso::LoginMethodType>(row.number(1)),
                          .name = row.text(2),
                          .picture = fmt::format("{}Icon/photo-{:02}.png", world.file_host, row.number(3)),
                          .gender = static_cast<int>(row.number(4)),
                          .uid = row.number(5)};
}

// Takes off spaces only, at both ends: from two spaces, Ann and one space, begin is 2 and the last
// letter is at 4, so 3 characters are left. A name of nothing but spaces becomes empty.
std::string trimmed(const std::string& name) {
    const size_t begin = name.find_first_not_of(' ');
    return begin == std::string::npos ? "" : name.substr(begin, name.find_last_not_of(' ') - begin + 1);
}

}  // namespace

bool isNetwork(Sso::LoginMethodType method) {
    return method == Sso::LmtFacebook || method == Sso::LmtGoogle;
}

std::optional<NetworkAccount> logInTo(World& world, Sso::LoginMethodType network, const std::string& typed) {
    const std::string name = trimmed(typed);
    // The letters must be unsigned: as signed characters the bytes of UTF-8 above 127 would be
    // negative and look like control characters.
    const bool readable = std::ranges::none_of(name, [](unsigned char letter) { return letter < ' '; });
    if (!isNetwork(network) || isBlank(name) || name.size() > longest_log_in || !readable) return std::nullopt;
    // Picture and gender are drawn at each log-in but stored only with a new name; for a known one
    // the insert is ignored and the old values are read below.
    world.database.run("INSERT OR IGNORE INTO network_accounts (network, name, picture, gender) VALUES (?, ?, ?, ?)",
                       network, name, world.draw(1, pictures), world.draw(boy, girl));
    return firstOf(world, world.database.run("SELECT id, network, name, picture, gender, uid FROM network_accounts "
                                             "WHERE network = ? AND name = ?",
                                             network, name));
}

std::string tokenOf(const World& world, const NetworkAccount& account) {
    return world.tokens.make(kindOf(account.network), account.id, world.seconds());
}

std::optional<NetworkAccount> accountWith(World& world, const std::string& token) {
    // Nothing else tells which network a token belongs to, so it is tried as each kind in turn.
    for (const Sso::LoginMethodType network : {Sso::LmtFacebook, Sso::LmtGoogle})
        if (const auto id = world.tokens.ownerOf(token, kindOf(network), world.seconds()))
            return firstOf(world, world.database.run("SELECT id, network, name, picture, gender, uid "
                                                     "FROM network_accounts WHERE id = ?",
                                                     *id));
    return std::nullopt;
}

void tie(World& world, const NetworkAccount& account, std::int64_t uid) {
    // Must come before the second update, whose inner query looks for the lowest network among the
    // player's accounts and has to find this one too.
    world.database.run("UPDATE network_accounts SET uid = ? WHERE id = ?", uid, account.id);
    // Whoever has both is greeted as a player of the first network.
    world.database.run(
        "UPDATE accounts SET avatar = ?2, login_method = (SELECT min(network) FROM network_accounts WHERE uid = ?1) "
        "WHERE uid = ?1",
        uid, account.picture);
}

std::int64_t tiedAccounts(World& world, std::int64_t uid, Sso::LoginMethodType network) {
    // With 0 as the network the condition holds in each row and all of the player's accounts
    // count; with another value only the rows of that network do.
    return world.database
        .run("SELECT count(*) FROM network_accounts WHERE uid = ?1 AND ?2 IN (0, network)", uid, network)
        .at(0)
        .number(0);
}

}  // namespace localserver
