/*
 * Feeds prepared server replies to the account code and checks both the state it keeps and the
 * events it raises. A typical case sets a reply for a method name with answer, calls a part with a
 * callback that notes its result, and compares the noted words, in order, with expectHeard. The
 * state lives in static members and singletons such as UserPart::userinfo and LoginPart::ins(), so
 * each step inside a test builds on what the step before it left. The last case sets the server
 * clock by hand and steps the update loop.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "account/account_steps.h"
#include "account/login_part.h"
#include "account/social_login.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/text_manage.h"
#include "core/resources/audio_manager.h"
#include "core/startup/startup_steps.h"
#include "engine/files/preferences.h"
#include "protocol/account/userinfo.pb.h"
#include "tests/support/answers.h"
#include "tests/support/frames.h"
#include "tests/support/social_host.h"

namespace {

using nyFramework::ny_update;

TEST_F(Answers, OnlyWhoHasNoPictureGetsTheDefaultHead) {
    // The default fills in only when both fields are empty: no picture and doll 0 gives 10001, no
    // picture with doll 10005 keeps 10005, and a picture with doll 0 leaves the 0 alone.
    const struct {
        const char* avatar;
        int doll, expected;
    } cases[] = {{"", 0, 10001}, {"", 10005, 10005}, {"http://a", 0, 0}};
    for (const auto& each : cases) {
        const auto reply = signInReply();
        reply->mutable_user_info()->mutable_basic_info()->set_avatar(each.avatar);
        reply->mutable_user_info()->mutable_basic_info()->set_game_doll(each.doll);
        EXPECT_TRUE(UserPart::InitUser(reply));
        EXPECT_EQ(UserPart::userinfo->basic_info().game_doll(), each.expected);
    }
}

TEST_F(Answers, ARefusedSignInChangesNothing) {
    // Each of the three replies is spoiled in one way only: an error code, no token, no user info.
    // They are built with 7, so a reply that was taken over in spite of that would replace the
    // 10001 expected below.
    const auto banned = signInReply(7), tokenless = signInReply(7), nobody = signInReply(7);
    banned->mutable_resp_head()->set_code(14);
    tokenless->clear_access_token();
    nobody->clear_user_info();
    // Set beforehand, so that a refused reply that touched the login type would show.
    LoginPart::ins().loginType = Sso::LmtGoogle;
    for (const auto& reply : {banned, tokenless, nobody}) {
        answer("SignIn", *reply);
        LoginPart::ins().SignIn(noteResult());
        expectHeard("no ");
        EXPECT_EQ(UserPart::Uid, 10001);
        EXPECT_EQ(GrpcClient::head_uid.get(), 10001);
        EXPECT_EQ(LoginPart::ins().loginType, Sso::LmtGoogle);
    }
    const auto bound = signInReply(8);
    // The reply names Facebook although the guest call is used, so the login type checked below
    // can only have come from the reply.
    bound->set_login_method(Sso::LmtFacebook);
    answer("SignIn", *bound);
    LoginPart::ins().SignInGuest(noteResult());
    expectHeard("UPDATE_USERINFO yes ");
    EXPECT_EQ(LoginPart::ins().loginType, Sso::LmtFacebook);
}

TEST_F(Answers, ASilentServerCostsNothing) {
    // With 100 diamonds and a cost of 30, a renaming that was charged without an answer would
    // leave 70.
    UserPart::RenamerCost = 30;
    // The second round has to fail in the same words as the first; a first failure that left 2
    // behind as the gender would show here or in the check below.
    for (int time = 0; time < 2; ++time) {
        UserPart::SetGender(2, noteResult());
        expectHeard("no toast48 ");
        EXPECT_EQ(UserPart::userinfo->basic_info().gender(), 1);
    }
    UserPart::Renamer("Noah", noteResult());
    expectHeard("no toast48 ");
    EXPECT_EQ(UserPart::Name(), "Mia");
    EXPECT_EQ(UserPart::Diamond(), 100);

    // Renamer is not called again. The name arrives through the next SignIn answer, so a renaming
    // whose own reply was lost still reaches the client.
    const auto renamed = signInReply();
    renamed->mutable_user_info()->mutable_basic_info()->set_nick_name("Noah");
    answer("SignIn", *renamed);
    answer("GetUpdateDisplayNameCount", Userinfo::GetUpdateDisplayNameCountRsp());
    ASSERT_TRUE(stepUntil([] { return UserPart::Name() == "Noah"; })) << "the server had renamed him all the same";
}

TEST_F(Answers, OnlyAnotherFrameIsNews) {
    answer("UpdateAccountBasicInfo", Userinfo::AccountBasicInfoResponse());
    // Frame 0 counts as a success but raises no CHANGE_FRAME, while 3 differs from it and does.
    // The result is noted before the event.
    UserPart::SetFragment(0, noteResult());
    expectHeard("yes ");
    UserPart::SetFragment(3, noteResult());
    expectHeard("yes CHANGE_FRAME ");
}

TEST_F(Answers, BindingRewardsOrMovesToAnotherAccount) {
    const auto bind = [this] { LoginPart::ins().BindAccount(Sso::LmtGoogle, noteResult()); };
    // No answer for BindAccount is set yet, so the first attempt ends like any unanswered call
    // here, with toast48 and a failed result.
    bind();
    expectHeard("toast48 no ");
    refuse<Sso::BindAccountRsp>("BindAccount", 139);
    bind();
    expectHeard("code139 no ");

    Sso::BindAccountRsp bound;
    answer("BindAccount", bound);
    // A successful binding goes on to refresh the user and the head, so these two answers have to
    // be in place before bind is called; without them the last two events would have nothing to
    // follow from.
    answer("SignIn", *signInReply());
    answer("UpdateAccountBasicInfo", Userinfo::AccountBasicInfoResponse());
    bind();
    expectHeard("reward yes UPDATE_USERINFO CHANGE_HEAD ");

    AppLink::instance().loading = [this](bool open) { note(open ? "open" : "close"); };
    // Stands in for the real initialisation: it notes its stage and calls back at once, so that
    // the move to the other account can finish within the test.
    AppLink::instance().GameInit = [this](int stage, const auto& callback) {
        note("stage" + std::to_string(stage));
        callback();
    };
    // With migration set, the same call takes another path: loading opens, stage 1 runs,
    // UPDATA_LOGIN is raised and loading closes, with neither a reward nor a yes for the caller.
    bound.set_migration(1);
    answer("BindAccount", bound);
    // Both are switched off so that their return to true after the move proves that they were read
    // anew.
    Manager::AudioManager::SetMusic(false);
    Manager::AudioManager::SetEffect(false);
    constexpr int Arabic = 3;
    TextManaage::CurLan = Arabic;
    // An arbitrary stored value that the move has to wipe. The language must outlast the wipe,
    // which is why it is checked on its own as 3.
    engine::Preferences::set("something", 1);
    bind();
    expectHeard("open stage1 UPDATA_LOGIN close ");
    EXPECT_TRUE(Manager::AudioManager::isMusic && Manager::AudioManager::isEffect) << "as the settings say by now";
    EXPECT_FALSE(engine::Preferences::has("something"));
    EXPECT_EQ(engine::Preferences::integer("language"), Arabic) << "he reads no other one for that";
}

TEST_F(Answers, TheHeadStepRenewsASocialPicture) {
    registerAccountSteps();
    // The step starts from a social login whose stored picture address has to be replaced, and the
    // answer below offers new.png for it.
    UserPart::userinfo->mutable_basic_info()->set_avatar("http://127.0.0.1:1/gone.png");
    LoginPart::ins().loginType = Sso::LmtFacebook;
    const SocialHost phone;
    SDK::FaceBook.Init();
    Sso::UserAvatarUpdateRsp fresh;
    fresh.set_avatar("http://127.0.0.1:1/new.png");
    answer("UserAvatarUpdate", fresh);
    answer("UpdateAccountBasicInfo", Userinfo::AccountBasicInfoResponse());
    answer("SignIn", *signInReply());
    StartupSteps::instance().run("GetUserHead", [this](bool) { note("done"); });
    ASSERT_TRUE(stepUntil([this] { return heard.find("done") != std::string::npos; }));
    EXPECT_EQ(heard, "UPDATE_USERINFO done ");
    const auto calls = server.calls();
    const auto asked = std::ranges::find(calls, "/sso.SsoService/UserAvatarUpdate", &RecordingServer::Call::path);
    ASSERT_NE(asked, calls.end());
    // The recorded path shows only that the call was made. Parsing the recorded bytes back shows
    // which token went out with it.
    Sso::UserAvatarUpdateReq request;
    EXPECT_TRUE(request.ParseFromString(asked->request));
    EXPECT_EQ(request.token(), "social");
}

TEST_F(ServerClock, TellsOfEachNewDayOnce) {
    // A whole multiple of a day puts the clock exactly at the start of one, where NextSeconds has
    // to give a full day and not 0.
    constexpr std::int64_t day = 100 * TimerPart::DAY_SECONDS;
    setClock(day);
    EXPECT_EQ(TimerPart::NextSeconds(), TimerPart::DAY_SECONDS);
    // Subtracting the time floored to days leaves the time of day. Only hours and minutes are
    // compared, so a few seconds that pass meanwhile do no harm.
    const std::chrono::hh_mm_ss time(TimerPart::SNow() - std::chrono::floor<std::chrono::days>(TimerPart::SNow()));
    EXPECT_EQ(time.hours().count() * 60 + time.minutes().count(), 0);
    // The moment asked for is already reached, yet the listener must not run inside this call; it
    // is heard only after the update and the step below.
    TimerPart::ins().AddTimeListener("key", day, [this] { note("past"); });
    EXPECT_EQ(heard, "");
    TimerPart::GetUpdataDataTime();
    ny_update::Step(1.1f);
    EXPECT_EQ(std::exchange(heard, ""), "past ");

    ny_update::Step(5);
    // Twenty seconds before the day ends a step must stay silent. At the boundary itself three
    // steps follow, and together they may raise UPDATA_TIME just once.
    setClock(day + TimerPart::DAY_SECONDS - 20);
    ny_update::Step(5);
    EXPECT_EQ(heard, "");
    setClock(day + TimerPart::DAY_SECONDS);
    for (int i = 0; i < 3; i++) ny_update::Step(5);
    EXPECT_EQ(heard, "UPDATA_TIME ");
}

}  // namespace
