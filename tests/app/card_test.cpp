/*
 * Changes a player's head, frame, name and gender in quick succession and checks that the last
 * wish wins on both sides. The actions run against a local server whose world the tests can alter
 * and whose faults they can order. Each check compares what the server holds, through real, with
 * what the client shows, through believed. Waiting for the right state is not enough, because a
 * late reply could still undo it, so the tests let things settle and then look again.
 */
#include "account/login_part.h"
#include "account/social_login.h"
#include "localserver/players/network_accounts.h"
#include "tests/app/rewards_fixture.h"

namespace {

using localserver::Fault;

/// Changes of the player's card that meet each other.
class Card : public Rewards {
  protected:
    Card() {
        // The frames and diamonds are granted before the steps run, so that loading the frames
        // already finds both of them.
        grant([this](localserver::World& world) {
            for (const int frame : {Frame, OtherFrame}) localserver::giveItems(world, uid, frame, 1);
            localserver::give(world, uid, localserver::Currency::diamonds, 1000);
        });
        for (const char* step : {"SignIn", "InitRenamerCount", "AvatarFramePart::LoadFramesInfo"}) run(step);
    }
    static void chooseHead(int head) {
        AvatarPart::ins().SetGameDoll(head, [](bool) {});
    }

    static constexpr int Frame = 4001, OtherFrame = 4002;
};

TEST_F(Card, EachChangeLastsHoweverSoonTheNextOneComes) {
    // The other gender is worked out from the present one, so that setting it is a real change
    // whatever the account began with.
    const int gender = UserPart::userinfo->basic_info().gender(), other = gender == 1 ? 2 : 1;
    // An act starts its changes without waiting for any answer, so that they overlap, and after
    // names only the values that the case is about.
    const struct {
        const char* way;
        std::function<void()> act;
        Owned after;
    } cases[] = {
        {"a head, then a frame",
         [] {
             chooseHead(10003);
             UserPart::SetFragment(Frame);
         },
         {{"head", 10003}, {"frame", Frame}}},
        {"a head, then a gender, then another head",
         [=] {
             chooseHead(10004);
             UserPart::SetGender(other);
             chooseHead(10005);
         },
         {{"head", 10005}, {"gender", other}}},
        {"a name, then a frame",
         [] {
             UserPart::Renamer("Noah");
             UserPart::SetFragment(OtherFrame);
         },
         {{"name Noah", 1}, {"frame", OtherFrame}}},
        {"while a sign-in is under way",
         [] {
             // This sign-in is asked for before the two changes, so its reply may carry the old
             // head and frame and must not bring them back.
             UserPart::RefreshUserInfo();
             UserPart::SetFragment(Frame);
             chooseHead(10006);
         },
         {{"head", 10006}, {"frame", Frame}}},
        {"a head whose answer is lost, then a frame",
         [this] {
             // The answer to the head is cut off, yet the head has to last, and the frame sent
             // right after it must not be lost either.
             server->faults().order({.on = "UpdateGameDoll", .how = Fault::How::cut});
             chooseHead(10007);
             UserPart::SetFragment(OtherFrame);
         },
         {{"head", 10007}, {"frame", OtherFrame}}},
        {"a frame that the server refuses, then a head",
         [this] {
             // The refused Frame leaves OtherFrame in place, which the case before put on. The
             // cases share one account, so their order matters.
             server->faults().order({.on = "UpdateAccountBasicInfo", .how = Fault::How::code, .amount = 138});
             UserPart::SetFragment(Frame);
             chooseHead(10008);
         },
         {{"head", 10008}, {"frame", OtherFrame}}},
    };
    for (const auto& each : cases) {
        const auto lasts = [&] {
            Owned all = real();
            return std::ranges::all_of(each.after,
                                       [&](const auto& wanted) { return all[wanted.first] == wanted.second; });
        };
        each.act();
        EXPECT_TRUE(stepUntil(lasts)) << each.way;
        // Reaching the state once could be luck while a reply is still under way; only after
        // everything has settled does the second look count.
        settle();
        EXPECT_TRUE(lasts()) << each.way;
        EXPECT_EQ(believed(), real()) << each.way;
    }
}

TEST_F(Card, AWornFrameEndsWithItsTime) {
    static constexpr int Lent = 4003, Seconds = 1000;
    for (const bool chooserIsOpen : {false, true}) {
        grant([this](localserver::World& world) {
            // Lent anew in each round, because the time of the one from the first round has run
            // out. The end is set to 1000 seconds after the server's present time.
            localserver::giveItems(world, uid, Lent, 1);
            world.database.run("UPDATE items SET ends = ? WHERE item = ?", world.seconds() + Seconds, Lent);
        });
        run("AvatarFramePart::LoadFramesInfo");
        go("a lent frame", [] { UserPart::SetFragment(Lent); });
        // The clock is wound in milliseconds, so 1000 seconds are 1,000,000, which brings the
        // server just to the end of the loan.
        server.wind(Seconds * 1000);
        // The sign-in that could bring the changed user goes unanswered, so the frame has to come
        // off without relying on that reply.
        server->faults().order({.on = "SignIn", .how = Fault::How::drop});
        // Its cell sees the end first.
        if (chooserIsOpen) AvatarFramePart::ins().Updata(Lent);
        // The client learns here that the time has moved on.
        run("UpdateServiceTime");
        EXPECT_TRUE(stepUntil([] { return UserPart::userinfo->basic_info().avatar_frame() == 0; })) << chooserIsOpen;
    }
}

TEST_F(Card, AHeadChosenWhileTheAccountIsBoundStays) {
    grant([](localserver::World& world) {
        // The server world makes the Facebook login first and the SDK is given its token, so that
        // the binding below presents one the server knows.
        SDK::FaceBook.token = localserver::tokenOf(world, *localserver::logInTo(world, Sso::LmtFacebook, "Mia"));
    });
    go("a head", [] {
        // The binding is not awaited, so the head is chosen while it is still running and must
        // survive whatever user data the binding brings.
        LoginPart::ins().BindAccount(Sso::LmtFacebook, {});
        chooseHead(10003);
    });
    // Waits both for the new login type and for the collecting to end, since the comparison of the
    // two sides means little before that.
    ASSERT_TRUE(stepUntil([&] { return SDK::isFacebook() && !collecting(); }));
    settle();
    EXPECT_EQ(real()["head"], 10003);
    EXPECT_EQ(believed(), real());
}

}  // namespace
