/*
 * Checks how SocialPart looks up players, remembers them, follows and unfollows them, and
 * refreshes its list of friends. Replies are set per method, and the recorded calls show how many
 * questions really reached the server. Friends and remembered players live in one singleton that
 * outlasts each test, so the fixture moves the clock far ahead and empties the list before each
 * one. Whether a callback runs inside the call or later is part of what is tested, which is why
 * heard is sometimes read without waiting.
 */
#include <algorithm>
#include <stdexcept>

#include "account/social_part.h"
#include "core/hub/frame_hub.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/social/buddy.pb.h"
#include "tests/support/answers.h"

namespace {

using nyFramework::ny_update;

/// The server's clock stands wherever a test begins, so that nothing from an earlier one is still fresh.
class Social : public ServerClock {
  protected:
    Social() {
        // Kept across tests and raised by 10,000 seconds for each, far more than the five minutes
        // for which a player stays known. The first test starts at 1,010,000.
        static std::int64_t second = 1'000'000;
        setClock(now = second += 10'000);
        SocialPart::ins().Friends.clear();
    }

    /// Knows everybody whose uid is even.
    static Userinfo::GetAccountInfoResponse player(std::int64_t uid, const std::string& name = "Leo") {
        Userinfo::GetAccountInfoResponse reply;
        reply.mutable_resp_head()->set_code(0);
        reply.mutable_user_info()->mutable_basic_info()->set_uid(uid);
        reply.mutable_user_info()->mutable_basic_info()->set_nick_name(name);
        // Each prepared player already follows the user, which is the relation his card has to
        // show again after an unfollow.
        reply.set_relation(Common::FollowActionBeFollowed);
        return reply;
    }
    void answerFor(const std::vector<std::int64_t>& uids, int code = 0) {
        Userinfo::GetBatchAccountInfoResponse reply;
        reply.mutable_resp_head()->set_code(code);
        // Only the listed uids are put into the reply, so a test can leave somebody out to see
        // what becomes of the question.
        for (const std::int64_t uid : uids) (*reply.mutable_user_info_map())[uid] = player(uid);
        answer("GetBatchAccountInfo", reply);
    }
    /// Who was asked about in each batch, as "1,2 3 ".
    std::string batches() const {
        std::string all;
        for (const auto& call : server.calls()) {
            if (!call.path.ends_with("/GetBatchAccountInfo")) continue;
            Userinfo::GetBatchAccountInfoRequest request;
            request.ParseFromString(call.request);
            // Each uid gets a comma and the last one is turned into a blank, so a batch of 1 and 2
            // goes from "1,2," to "1,2 ".
            for (const std::int64_t uid : request.uids()) all += std::to_string(uid) + ",";
            all.back() = ' ';
        }
        return all;
    }
    void look(std::int64_t uid, const std::string& name) {
        // The name is copied into the callback because the answer may come long after look has
        // returned.
        SocialPart::ins().LookAccountUserInfo(uid, [=, this](const SocialPart::PlayerInfo& info) {
            note(name + std::to_string(info->user_info().basic_info().uid()));
        });
    }
    void follow(std::int64_t uid, Common::FollowRelation relation) {
        Buddy::GameBuddyOptRsp reply;
        reply.mutable_rsp_head()->set_code(0);
        reply.mutable_game_buddy_info()->set_follow_action(relation);
        reply.mutable_game_buddy_info()->mutable_user_info()->mutable_basic_info()->set_uid(uid);
        // The answer has to be there before the call, and its relation, not the request, decides
        // what FollowFriend reports.
        answer("GameBuddyOpt", reply);
        SocialPart::ins().FollowFriend(uid, [this](int result) { note("relation" + std::to_string(result)); });
    }

    std::int64_t now;
};

TEST_F(Social, GathersQuestionsAboutPlayers) {
    // Player 2 is asked about but missing from the reply, so "lost" is never heard while the
    // others get their answers.
    answerFor({1, 3});
    look(1, "a");
    look(2, "lost");
    look(3, "b");
    // A second question about 1 joins the waiting one: the batch names each player once, and both
    // who asked for 1 are served before the one who asked for 3.
    look(1, "c");
    EXPECT_EQ(heard, "") << "never inside the call";
    expectHeard("a1 c1 b3 ");
    EXPECT_EQ(batches(), "1,2,3 ");

    // Now they are known, for five minutes.
    setClock(now + 298);
    look(1, "known");
    EXPECT_EQ(std::exchange(heard, ""), "known1 ");
    setClock(now + 301);
    look(1, "old");
    EXPECT_EQ(heard, "");
    expectHeard("old1 ");
    EXPECT_EQ(batches(), "1,2,3 1 ");
}

TEST_F(Social, ACallerMayAskAgainOrFail) {
    answerFor({1, 2});
    SocialPart::ins().LookAccountUserInfo(1, [this](const auto&) {
        // Player 1 is known by now, so "inner" is answered on the spot, ahead of "second". Player
        // 2 is not, and goes into a batch of his own.
        look(1, "inner");
        look(2, "next");
        // The exception must not keep the remaining callers from their answer, so "second" is
        // still heard after it.
        throw std::runtime_error("a caller's mistake");
    });
    look(1, "second");
    expectHeard("inner1 second1 next2 ");
    EXPECT_EQ(batches(), "1 2 ");
}

TEST_F(Social, ABusyServerIsAskedAgainAndARefusalIsFinal) {
    // Code 5 ends the question for good, whereas the 138 below makes the same question go out
    // again.
    answerFor({}, 5);
    look(1, "refused");
    // Waits until the first question has gone out, so that the second one cannot join its batch.
    ASSERT_TRUE(Client::until([&] { return batches() == "1 "; }));
    answerFor({}, 138);
    look(2, "patient");
    // Asked again: so the first answer has come.
    ASSERT_TRUE(Client::until([&] { return batches() == "1 2 2 "; }));
    // Player 1 could be answered now too, but only "patient" is heard, which shows that the
    // refused question was not kept.
    answerFor({1, 2});
    expectHeard("patient2 ");
}

TEST_F(Social, KeepsTheFiftyWhoWereAskedAboutLast) {
    std::vector<std::int64_t> uids;
    // Three more than the fifty that are kept, so 1, 2 and 3 fall out and 4 is the oldest one
    // left.
    for (std::int64_t uid = 1; uid <= 53; ++uid) uids.push_back(uid);
    answerFor(uids);
    int known = 0;
    for (const std::int64_t uid : uids) SocialPart::ins().LookAccountUserInfo(uid, [&](const auto&) { ++known; });
    ASSERT_TRUE(Client::until([&] { return known == 53; }));
    // Looked up before 3, because fetching 3 adds a record to a full store and may push another
    // one out.
    look(4, "kept");
    EXPECT_EQ(std::exchange(heard, ""), "kept4 ");
    look(3, "gone");
    expectHeard("gone3 ");
}

TEST_F(Social, FollowsAndUnfollows) {
    // The first follow adds the friend and raises ADD_FRIENDS; the next one for the same uid only
    // changes his relation.
    follow(7, Common::FollowActionFollow);
    expectHeard("ADD_FRIENDS toast152 relation1 ");
    follow(7, Common::FollowActionMutualFollow);
    expectHeard("toast152 relation2 ");
    // An answer that says only the other side follows is no success: there is no toast and nobody
    // is added.
    follow(8, Common::FollowActionBeFollowed);
    expectHeard("relation3 ");

    // Held on to so that later changes can be seen through it: the record is updated in place and
    // not exchanged for a new one.
    const auto leo = SocialPart::ins().Friends.at(0)->info;
    answer("GetAccountInfo", player(7, "Leo II"));
    SocialPart::ins().LookUserInfo(7, [this](const auto&) { note("fresh"); });
    expectHeard("fresh UPDATA_FRIENDS ");
    EXPECT_EQ(leo->user_info().basic_info().nick_name(), "Leo II") << "whoever holds the record sees it";
    // Player 9 is no friend, so the same lookup raises UPDATA_PLAYERINFO where a friend's raised
    // UPDATA_FRIENDS.
    answer("GetAccountInfo", player(9));
    SocialPart::ins().LookUserInfo(9, [this](const auto&) { note("fresh"); });
    expectHeard("fresh UPDATA_PLAYERINFO ");

    SocialPart::ins().UnfollowFriend(leo, noteResult());
    expectHeard("UNFOLLOW_FRIENDS yes ");
    EXPECT_EQ(leo->follow_action(), Common::FollowActionUnKnown);
    // Also shows that player 8, whose follow did not take, never entered the list.
    EXPECT_TRUE(SocialPart::ins().Friends.empty());
    // From here on the server has no answers. Unfollowing then reports a plain failure, and
    // following shows toast48 and passes 0 as the relation.
    answers.change([](auto& all) { all.clear(); });
    SocialPart::ins().UnfollowFriend(leo, noteResult());
    expectHeard("no ");
    SocialPart::ins().FollowFriend(7, [this](int result) { note("relation" + std::to_string(result)); });
    expectHeard("toast48 relation0 ");
}

TEST_F(Social, TheCardOfAPlayerSaysWhetherHeIsFollowed) {
    const auto relation = [] {
        Common::FollowRelation known = Common::FollowActionUnKnown;
        // Works only for a player who is already known, since the callback writes to a local
        // variable and has to run before this function returns.
        SocialPart::ins().LookAccountUserInfo(7, [&](const auto& card) { known = card->relation(); });
        return known;
    };
    answerFor({7});
    look(7, "");
    expectHeard("7 ");
    EXPECT_EQ(relation(), Common::FollowActionBeFollowed);
    follow(7, Common::FollowActionMutualFollow);
    expectHeard("ADD_FRIENDS toast152 relation2 ");
    EXPECT_EQ(relation(), Common::FollowActionMutualFollow);
    // The friend must still be listed, as his record is taken from the result of findFriend. No
    // callback is given, so the event alone is heard.
    SocialPart::ins().UnfollowFriend(SocialPart::ins().findFriend(7)->info);
    expectHeard("UNFOLLOW_FRIENDS ");
    EXPECT_EQ(relation(), Common::FollowActionBeFollowed);
}

TEST_F(Social, LoadsTheListAndRefreshesWhatIsOld) {
    AppLink::instance().loading = [this](bool open) { note(open ? "open" : "close"); };
    SocialPart& social = SocialPart::ins();
    social.GetFriendsInfo([this] { note("loaded"); });
    // The first question fails, and is asked again.
    const auto aboutFriends = [](const auto& call) { return call.path.ends_with("/GetGameBuddyInfolist"); };
    // No answer is set until the first request has arrived, so that it really fails and the list
    // comes from a repeated one.
    ASSERT_TRUE(Client::until([&] { return std::ranges::any_of(server.calls(), aboutFriends); }));
    Buddy::GetGameBuddyInfolistRsp list;
    list.mutable_rsp_head()->set_code(0);
    for (const std::int64_t uid : {5, 6})
        list.add_game_buddy_list()->mutable_user_info()->mutable_basic_info()->set_uid(uid);
    answer("GetGameBuddyInfolist", list);
    expectHeard("loaded ");
    ASSERT_EQ(social.Friends.size(), 2u);

    // Both entries were loaded just now, so this refresh finds nothing old and makes no sound.
    social.UpdataFriendsInfo();
    expectHeard("");
    // Makes the entry of player 6 exactly UpdataTime seconds older, which is enough for the next
    // refresh to ask about it.
    social.Friends[1]->time -= TimerPart::secondsToTime(SocialPart::UpdataTime);
    Buddy::GetGameBuddiesInfoForUserRsp fresh;
    fresh.mutable_rsp_head()->set_code(0);
    // Player 99 is in the answer but not in the list. He must not be added, so the size stays at
    // 2.
    for (const std::int64_t uid : {6, 99})
        (*fresh.mutable_game_buddy_map())[uid].mutable_user_info()->mutable_basic_info()->set_uid(uid);
    answer("GetGameBuddiesInfoForUser", fresh);
    social.UpdataFriendsInfo();
    expectHeard("open close UPDATA_FRIENDS ");
    EXPECT_EQ(social.Friends.size(), 2u);
}

}  // namespace
