/*
 * Lets players follow and unfollow each other and shows them with the relation between them.
 * entryOf() builds the answer for a single player, for a set of ids and for a page of the
 * followed, while recent opponents are listed without a relation. A change is stored first and
 * reported afterwards, both in the reply and in the notice to the other player, so both show the
 * new state. Robots return a follow or its end at once.
 */
#include "localserver/lobby/pages.h"
#include "localserver/players/accounts.h"
#include "localserver/players/friends.h"
#include "localserver/players/notices.h"
#include "localserver/players/robots.h"
#include "localserver/services/services.h"
#include "protocol/social/buddy.pb.h"
#include "protocol/socket/sys_classify_user_friends.pb.h"

namespace localserver {
namespace {

constexpr int most_users = 200;  // in one request

// The other account must exist, since value() throws on an empty result. Handlers that get ids
// from a client therefore ask accountExists() first.
Buddy::GameBuddyInfo entryOf(World& world, std::int64_t uid, std::int64_t other) {
    Buddy::GameBuddyInfo entry;
    *entry.mutable_user_info() = userFor(world, uid, other).value();
    entry.set_follow_action(relationOf(world, uid, other));
    return entry;
}

/// Whoever follows the player sees whether he is followed back.
void tellFollower(World& world, std::int64_t uid, std::int64_t follower, bool follows_back) {
    using namespace Proto::SysClassifyUserFriends;
    FriendUserInfo player;
    // The notice describes the player who acted, while it goes to the follower.
    player.set_uid(uid);
    player.set_name(cardOf(world, uid).value().nick_name());
    notify(world, follower, Proto::SysNotify::UserFriends, follows_back ? UfcApplyAgreed : UfcRemoved, player);
}

RetCode gameBuddyOpt(World& world, std::int64_t uid, const Buddy::GameBuddyOptReq& request,
                     Buddy::GameBuddyOptRsp& reply) {
    const std::int64_t other = request.to_uid();
    // The sender named in the request must be the player who is signed in, so nobody can act for
    // another, and nobody follows himself.
    if (request.from_uid() != uid || other == uid) return CommonRsp::RequestReject;
    if (!accountExists(world, other)) return CommonRsp::CommonErrorTargetNotExist;
    if (request.action() == Buddy::KAdd) {
        follow(world, uid, other);
        // Nobody plays the robot's side, so it is done here; the cancel below undoes it in the
        // same way, and both directions stay alike.
        if (isRobot(other)) follow(world, other, uid);
    } else if (request.action() == Buddy::KCancel) {
        unfollow(world, uid, other);
        if (isRobot(other)) unfollow(world, other, uid);
    } else {
        return CommonRsp::RequestReject;
    }
    // Asked after the change. If another player still follows this one, he hears of a follow as
    // UfcApplyAgreed and of a cancel as UfcRemoved. A robot has just stopped following when it is
    // cancelled, so it gets no notice.
    if (follows(world, other, uid)) tellFollower(world, uid, other, request.action() == Buddy::KAdd);
    *reply.mutable_game_buddy_info() = entryOf(world, uid, other);
    return CommonRsp::Success;
}

RetCode getGameBuddiesInfoForUser(World& world, std::int64_t uid, const Buddy::GetGameBuddiesInfoForUserReq& request,
                                  Buddy::GetGameBuddiesInfoForUserRsp& reply) {
    // A longer list is refused as a whole and not cut: 200 ids pass, 201 do not.
    if (request.buddy_uid_arr_size() > most_users) return CommonRsp::RequestReject;
    // Unknown ids are left out without an error, so the map can be smaller than the request. An id
    // that comes twice fills the same entry again.
    for (const std::int64_t other : request.buddy_uid_arr())
        if (accountExists(world, other)) (*reply.mutable_game_buddy_map())[other] = entryOf(world, uid, other);
    return CommonRsp::Success;
}

RetCode getGameBuddyInfolist(World& world, std::int64_t uid, const Buddy::GetGameBuddyInfolistReq& request,
                             Buddy::GetGameBuddyInfolistRsp& reply) {
    // The total is needed first to work out the page; then only the followed players on that page
    // are fetched.
    const Part page = partOf(countFollowed(world, uid), request, reply);
    for (const std::int64_t other : followedBy(world, uid, page))
        *reply.add_game_buddy_list() = entryOf(world, uid, other);
    return CommonRsp::Success;
}

RetCode getRecentGameResultPlayerList(World& world, std::int64_t uid, const Buddy::GetRecentGameResultPlayerListReq&,
                                      Buddy::GetRecentGameResultPlayerListRsp& reply) {
    // Each opponent must still have an account, because value() throws without one.
    for (const std::int64_t other : opponentsOf(world, uid))
        *reply.add_user_info() = userFor(world, uid, other).value();
    return CommonRsp::Success;
}

}  // namespace

void addBuddies(Rpcs& rpcs) {
    rpcs.service("buddy.GameBuddyService")
        .add("GameBuddyOpt", gameBuddyOpt)
        .add("GetGameBuddiesInfoForUser", getGameBuddiesInfoForUser)
        .add("GetGameBuddyInfolist", getGameBuddyInfolist)
        .add("GetRecentGameResultPlayerList", getRecentGameResultPlayerList);
}

}  // namespace localserver
