/*
 * Settles what falls due with time: lent items whose end has come and payouts that have waited
 * long enough. lendItem and endItem set the end of an item, endOf reads it, and settleWhatIsDue
 * has to be called again and again for the ends to take effect.
 */
#include "localserver/players/overdue.h"

#include "localserver/players/accounts.h"

namespace localserver {
namespace {

void takeBackLentItems(World& world) {
    const std::int64_t now = world.seconds();
    // A negative end never falls due, and an end equal to the present second already does.
    for (const Database::Row& row :
         world.database.run("SELECT uid, item FROM items WHERE ends >= 0 AND ends <= ?", now)) {
        const std::int64_t uid = row.number(0), item = row.number(1);
        world.database.run("DELETE FROM items WHERE uid = ? AND item = ?", uid, item);
        // An item that is gone must not stay in use, so it also leaves the dress and the frame,
        // where 0 stands for none.
        world.database.run("UPDATE dress SET item = 0 WHERE uid = ? AND item = ?", uid, item);
        world.database.run("UPDATE accounts SET frame = 0 WHERE uid = ? AND frame = ?", uid, item);
    }
}

void endPayouts(World& world) {
    for (const Database::Row& row :
         world.database.run("SELECT id, uid, wool, outcome FROM payouts WHERE settled = 0 AND time <= ?",
                            world.seconds() - payout_seconds)) {
        const std::int64_t id = row.number(0);
        const bool failed = row.number(3) == static_cast<std::int64_t>(Payout::failed);
        // Settled payouts are not selected again, so the wool of a failed one is given back once.
        world.database.run("UPDATE payouts SET settled = 1 WHERE id = ?", id);
        if (failed) give(world, row.number(1), Currency::wool, row.real(2));
        log("payout " + std::to_string(id) + (failed ? " has failed" : " counts as paid") + ": no money was sent");
    }
}

}  // namespace

void lendItem(World& world, std::int64_t uid, std::int64_t item, std::int64_t seconds) {
    // If the player already has a row for the item the insert is ignored: neither its count nor
    // its end changes.
    world.database.run("INSERT OR IGNORE INTO items (uid, item, count, ends) VALUES (?, ?, 1, ?)", uid, item,
                       world.seconds() + seconds);
}

void endItem(World& world, std::int64_t uid, std::int64_t item, std::int64_t second) {
    world.database.run("UPDATE items SET ends = ?3 WHERE uid = ?1 AND item = ?2", uid, item, second);
}

std::int64_t endOf(World& world, std::int64_t uid, std::int64_t item) {
    const auto rows = world.database.run("SELECT ends FROM items WHERE uid = ? AND item = ?", uid, item);
    return rows.empty() ? never : rows[0].number(0);
}

void settleWhatIsDue(World& world) {
    // One transaction spans both steps, and it is kept only after both have run.
    Database::Transaction transaction(world.database);
    takeBackLentItems(world);
    endPayouts(world);
    transaction.keep();
}

}  // namespace localserver
