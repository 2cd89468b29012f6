#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "core/tools/ordered_map.h"
#include "engine/base/identity.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/social/buddy.pb.h"

/// The player's friends, and what is known of everybody else whom the screens show. Records are shared: whoever holds a
/// friend's sees every change of it, and of another player's the relation alone.
class SocialPart {
  public:
    struct FriendInfo {
        std::shared_ptr<Buddy::GameBuddyInfo> info;
        /// Of the server, in nanoseconds: when the entry was last fresh.
        std::int64_t time = 0;

        std::int64_t uid() const { return info->user_info().basic_info().uid(); }
    };
    using Friend = std::shared_ptr<FriendInfo>;
    using PlayerInfo = std::shared_ptr<Userinfo::GetAccountInfoResponse>;
    using Looked = std::function<void(const PlayerInfo& player)>;

    /// Age in seconds from which a friend's entry is refreshed.
    static constexpr int UpdataTime = 300;

    static SocialPart& ins();

    /// In the server's order, later ones at the end.
    std::vector<Friend> Friends;
    /// None for somebody who is no friend.
    Friend findFriend(std::int64_t uid) const;

    // --- friends ---
    /// Loads the list anew, trying again until it succeeds.
    void GetFriendsInfo(std::function<void()> finish = {});
    /// Asks for those whose entries have grown old.
    void UpdataFriendsInfo();
    /// `gameend`: from the match's result. `func` gets what the two are to each other now, or that nothing is known.
    void FollowFriend(std::int64_t uid, std::function<void(Common::FollowRelation)> func = {}, bool gameend = false);
    /// Tells the player nothing: the caller does.
    void UnfollowFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info, std::function<void(bool)> func = {});

    void AddFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info);
    void RemoveFriend(const std::shared_ptr<Buddy::GameBuddyInfo>& info);
    /// Replaces a friend's record.
    void UpdataFriendInfo(const std::shared_ptr<Buddy::GameBuddyInfo>& info);
    /// Changes a friend's record in place; of others it only tells.
    void UpdataFriendInfo(const PlayerInfo& info);

    // --- everybody ---
    /// At once when the player is known well enough. Otherwise later, together with what others ask for in the same
    /// moment; never when there is no such player.
    void LookAccountUserInfo(std::int64_t uid, Looked finish);
    /// Asks until there is an answer.
    void LookAccountUserInfos(
        std::vector<std::int64_t> uids,
        std::function<void(const std::shared_ptr<Userinfo::GetBatchAccountInfoResponse>&)> finish);
    /// Always asks the server; refusals are handed on too.
    void LookUserInfo(std::int64_t uid, Looked action);
    /// A friend's own entry, or one made for somebody else.
    void LookFriend(std::int64_t uid, std::function<void(const std::shared_ptr<Buddy::GameBuddyInfo>&)> func);

    const engine::Identity& identity() const { return identity_; }

  private:
    struct user_info_pool_item {
        /// Of the server, in seconds.
        std::int64_t time = 0;
        PlayerInfo data;
    };
    using Waiting = OrderedMap<std::int64_t, std::vector<Looked>>;

    SocialPart() = default;
    /// The list from this page on; `before` is what the earlier ones held.
    void readFriends(std::vector<Friend> before, int page, std::function<void()> finish);
    /// Nobody knows what became of a friendship whose change was not answered.
    void readFriendship(std::int64_t uid);
    static std::shared_ptr<Buddy::GameBuddyInfo> buddyInfo(const Userinfo::GetAccountInfoResponse& player);
    void askForWaiting();
    void answer(const Waiting& waiting, const std::shared_ptr<Userinfo::GetBatchAccountInfoResponse>& reply);

    engine::Identity identity_;
    /// Who is asked about next, and by whom.
    Waiting loading;
    /// In the order in which the players were first asked about.
    OrderedMap<std::int64_t, user_info_pool_item> loaded_finish;
};
