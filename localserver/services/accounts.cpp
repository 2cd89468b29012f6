/// Cards, names, heads and dress of the players.
#include "localserver/players/accounts.h"

#include <algorithm>

#include "core/names/names.h"
#include "localserver/players/friends.h"
#include "localserver/players/items.h"
#include "localserver/players/robots.h"
#include "localserver/services/services.h"
#include "protocol/account/userinfo.pb.h"

namespace localserver {
namespace {

// Bounds the work of both batch calls. A longer list is rejected as a whole, not cut off.
constexpr int most_users = 200;  // in one request

/// Only what players may choose is taken from the card; everything else on it is the server's. So is the picture's
/// address, which the devices of all others open: it comes from the player's social account alone.
RetCode updateAccountBasicInfo(World& world, std::int64_t uid, const Userinfo::AccountBasicInfoRequest& request,
                               Userinfo::AccountBasicInfoResponse& reply) {
    const Common::UserBasicInfo& card = request.user_info();
    // Read before the update, because the old gender decides below whether the clothes can stay.
    // The reply reads the card once more and so shows what was really stored.
    const Common::UserBasicInfo before = cardOf(world, uid).value();
    // Players can change only their own card, and the figure must be one of the two that exist.
    if (card.uid() != uid || (card.gender() != boy && card.gender() != girl)) return CommonRsp::RequestReject;
    // A frame of 0 means none and needs no owner. The range is tested as well as the ownership, or
    // any owned item could be put in as a frame.
    if (card.avatar_frame() != 0 && (!frames.has(card.avatar_frame()) || !itemsOf(world, uid, card.avatar_frame())))
        return CommonRsp::CommonErrorDoNotOwnThisProps;
    // A head of 0 likewise passes without a test; it stands for the player's own picture.
    if (card.game_doll() != 0 && !ownsHead(world, uid, card.game_doll()))
        return CommonRsp::CommonErrorDoNotOwnThisProps;
    world.database.run("UPDATE accounts SET gender = ?, frame = ?, head = ? WHERE uid = ?", card.gender(),
                       card.avatar_frame(), card.game_doll(), uid);
    if (card.gender() != before.gender()) undress(world, uid);  // clothes are cut for one figure
    *reply.mutable_user_info() = cardOf(world, uid).value();
    return CommonRsp::Success;
}

/// Names get dearer with every change, up to the last price.
std::uint32_t priceOfName(World& world, std::int64_t renames) {
    // With rows that cost 0, 50 and 100, the first change costs 0, the second 50, and the eighth
    // still 100, as the index stops at the last row. Only the amount in the row is read:
    // `updateDisplayName` takes diamonds whatever currency the row names. The table must not be
    // empty.
    const auto prices = world.tables.define(10005);
    return static_cast<std::uint32_t>(prices.at(std::min(static_cast<size_t>(renames), prices.size() - 1)).at(1));
}

// Reads the same note and the same price function as `updateDisplayName`, so the cost shown is the
// cost charged unless a rename comes between.
RetCode getUpdateDisplayNameCount(World& world, std::int64_t uid, const Userinfo::GetUpdateDisplayNameCountReq&,
                                  Userinfo::GetUpdateDisplayNameCountRsp& reply) {
    reply.set_count(note(world, uid, "renames"));
    reply.set_cost(priceOfName(world, reply.count()));
    return CommonRsp::Success;
}

RetCode updateDisplayName(World& world, std::int64_t uid, const Userinfo::UpdateDisplayNameReq& request,
                          Userinfo::UpdateDisplayNameRsp& reply) {
    const std::string& name = request.name();
    // Compared as unsigned, because the bytes of letters beyond ASCII could be negative as plain
    // char and would then pass for control characters.
    const bool control = std::ranges::any_of(name, [](unsigned char letter) { return letter < ' '; });
    // The length is counted in bytes, so a name in another script reaches the limit with fewer
    // letters.
    if (name.size() > longest_name || control || isBlank(name)) return CommonRsp::RequestReject;
    const std::int64_t renames = note(world, uid, "renames");
    // Paying is the last test: a rejected name costs nothing, and without enough diamonds neither
    // name nor count changes.
    if (!take(world, uid, Currency::diamonds, priceOfName(world, renames)))
        return CommonRsp::CommonErrorNotEnoughDiamond;
    world.database.run("UPDATE accounts SET name = ? WHERE uid = ?", name, uid);
    // Raises the price of the next change, which `cost_next` already tells the client.
    setNote(world, uid, "renames", renames + 1);
    *reply.mutable_user_info() = userOf(world, uid).value();
    reply.set_cost_next(priceOfName(world, renames + 1));
    return CommonRsp::Success;
}

// Serves both the single and the batch request. The user is read as `uid` may see him, medals and
// maps belong to `other`. When the user is not found it returns before filling in anything.
RetCode describe(World& world, std::int64_t uid, std::int64_t other, bool with_relation,
                 Userinfo::GetAccountInfoResponse& reply) {
    const auto user = userFor(world, uid, other);
    if (!user) return CommonRsp::CommonErrorSearchRoomUserIdNotExist;
    *reply.mutable_user_info() = *user;
    for (const Common::UserMedal& medal : medalsOf(world, other)) *reply.mutable_goods_info()->add_medals() = medal;
    for (const int map : completeMaps(world, other)) reply.mutable_goods_info()->add_map_list(map);
    if (with_relation) reply.set_relation(relationOf(world, uid, other));
    return CommonRsp::Success;
}

RetCode getAccountInfo(World& world, std::int64_t uid, const Userinfo::GetAccountInfoRequest& request,
                       Userinfo::GetAccountInfoResponse& reply) {
    return describe(world, uid, request.uid(), request.get_relation(), reply);
}

RetCode getBatchAccountInfo(World& world, std::int64_t uid, const Userinfo::GetBatchAccountInfoRequest& request,
                            Userinfo::GetBatchAccountInfoResponse& reply) {
    if (request.uids_size() > most_users) return CommonRsp::RequestReject;
    for (const std::int64_t other : request.uids()) {
        Userinfo::GetAccountInfoResponse& entry = (*reply.mutable_user_info_map())[other];
        // Each entry carries its own code. An unknown uid therefore gets an entry with an error,
        // while the others are filled and the call as a whole succeeds.
        entry.mutable_resp_head()->set_code(describe(world, uid, other, request.get_relation(), entry));
    }
    return CommonRsp::Success;
}

// Needs no database, since the range of uids alone tells robots apart: of 105 and 131, only 105
// comes back.
RetCode getRobots(World&, std::int64_t, const Userinfo::GetRobotsReq& request, Userinfo::GetRobotsResp& reply) {
    for (const std::int64_t uid : request.players())
        if (isRobot(uid)) reply.add_robots(uid);
    return CommonRsp::Success;
}

RetCode getUserGameDoll(World& world, std::int64_t uid, const Userinfo::GetUserGameDollReq&,
                        Userinfo::GetUserGameDollRsp& reply) {
    // Heads are listed before dolls, in one list of ids. How many of each the player has is left
    // out.
    for (const ItemRange range : {heads, dolls})
        for (const auto& [head, count] : itemsIn(world, uid, range)) reply.add_game_doll_ids(head);
    return CommonRsp::Success;
}

RetCode updateGameDoll(World& world, std::int64_t uid, const Userinfo::UpdateGameDollReq& request,
                       Userinfo::UpdateGameDollRsp&) {
    // An id of 0 goes back to the player's own picture, which nobody has to own as an item.
    const bool ownPicture = request.game_doll_id() == 0;
    if (!ownPicture && !ownsHead(world, uid, request.game_doll_id())) return CommonRsp::CommonErrorDoNotOwnThisProps;
    world.database.run("UPDATE accounts SET head = ? WHERE uid = ?", request.game_doll_id(), uid);
    return CommonRsp::Success;
}

// The asking player has no part in the answer: dress is shown alike to everybody.
RetCode getBatchUserAvatarDress(World& world, std::int64_t, const Userinfo::GetBatchUserAvatarDressReq& request,
                                Userinfo::GetBatchUserAvatarDressRsp& reply) {
    if (request.uid_list_size() > most_users) return CommonRsp::RequestReject;
    for (const std::int64_t uid : request.uid_list()) {
        const auto card = cardOf(world, uid);
        // Unknown uids are simply missing from the map, unlike in `getBatchAccountInfo`, where
        // they get an entry with an error code.
        if (!card) continue;
        // A uid listed twice lands on the same entry and writes the same values again.
        Userinfo::UserAvatarDressInfo& dress = (*reply.mutable_avatar_dress())[uid];
        dress.set_uid(uid);
        dress.set_gender(card->gender());
        for (const auto& [place, item] : dressOf(world, uid)) (*dress.mutable_avatar_info())[place] = item;
    }
    return CommonRsp::Success;
}

}  // namespace

// The handlers are hidden in the unnamed namespace above, so this list is their only way out: a
// new one cannot be called until it is added here under its method's name.
void addAccounts(Rpcs& rpcs) {
    rpcs.service("userinfo.AccountSystemService")
        .add("UpdateAccountBasicInfo", updateAccountBasicInfo)
        .add("GetUpdateDisplayNameCount", getUpdateDisplayNameCount)
        .add("UpdateDisplayName", updateDisplayName)
        .add("GetAccountInfo", getAccountInfo)
        .add("GetBatchAccountInfo", getBatchAccountInfo)
        .add("GetRobots", getRobots)
        .add("GetUserGameDoll", getUserGameDoll)
        .add("UpdateGameDoll", updateGameDoll)
        .add("GetBatchUserAvatarDress", getBatchUserAvatarDress);
}

}  // namespace localserver
