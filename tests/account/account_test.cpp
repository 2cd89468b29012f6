/*
 * Tests the account against a local server: signing in, changing values, renaming and the server's
 * clock. The fixture sets up a fresh world and points the client at that server, and the calls run
 * by stepping frames until their callbacks come. Faults ordered at the server make single calls
 * fail, and Ear writes down the events, so that a test can check what was announced as well as
 * what was stored.
 */
#include <gtest/gtest.h>

#include "account/account_link.h"
#include "account/login_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "core/resources/app_const.h"
#include "engine/host/device.h"
#include "engine/scene/world.h"
#include "net/rpc/grpc_client.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/frames.h"
#include "tests/support/local_server.h"
#include "tests/support/log_lines.h"

namespace {

using localserver::Fault;

/// Hears the events of the account.
class Ear final : public IPartListener {
  public:
    // Only these six events are heard, so an empty result says nothing about others.
    Ear() {
        for (const PartEvent event : {PartEvent::CHANGE_NAME, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND,
                                      PartEvent::CHANGE_EXP, PartEvent::CHANGE_GENDER, PartEvent::CHANGE_FRAME})
            PartMgr::AddListener(*this, event);
    }
    void OnPartEvent(PartEvent event, const engine::Data& data) override {
        // Each event ends with a space and has its number only if it brings one, as in
        // "CHANGE_COIN CHANGE_EXP=-5 ".
        heard += std::string(eventName(event)) + (data.integer() ? "=" + std::to_string(*data.integer()) : "") + " ";
    }
    // Taking empties the record, so each check sees only what came since the last one.
    std::string take() { return std::exchange(heard, ""); }

  private:
    std::string heard;
};

class Account : public testing::Test {
  protected:
    // The members are built before this body runs, so the server can already name its port and Ear
    // is already registered. Address and port have to be set before GrpcClient::Init.
    Account() {
        engine::World::reset();
        nyFramework::ny_update::make();
        GrpcClientThread::rest = 1;
        engine::Device::setUp("", data_.path, BUNDLES);
        AppConst::InitPath();
        GrpcClient::def_IP = "127.0.0.1";
        GrpcClient::def_Port = server_->settings().startGatewayPort;
        GrpcClient::Init();
    }
    ~Account() override { engine::World::reset(); }

    /// Runs a call that reports a success or a failure.
    template <class Call>
    static bool result(Call call) {
        // A refusal and an answer that never comes both return false, but the second also fails
        // the test through the expectation.
        std::optional<bool> outcome;
        call([&outcome](bool success) { outcome = success; });
        EXPECT_TRUE(stepUntil([&] { return outcome.has_value(); }));
        return outcome.value_or(false);
    }
    static bool signIn() {
        return result([](auto done) { LoginPart::ins().SignInGuest(done); });
    }

    // The process id in the name keeps test runs at the same time out of each other's folder.
    TempFolder data_{"account-" + std::to_string(getpid())};
    TestServer server_;
    Ear ear_;
};

TEST_F(Account, ADeviceAlwaysSignsInToTheSameAccount) {
    ASSERT_TRUE(signIn());
    const std::int64_t uid = UserPart::Uid;
    EXPECT_GT(uid, 0);
    EXPECT_FALSE(UserPart::access_token.empty());
    EXPECT_NE(UserPart::userinfo->basic_info().game_doll(), 0) << "nobody is without a head";
    // Wiped so that the comparison below shows that the second sign-in has set it again.
    UserPart::Uid = 0;
    ASSERT_TRUE(signIn());
    EXPECT_EQ(UserPart::Uid, uid);
}

TEST_F(Account, ARefusedSignInLeavesTheUserAsHeIs) {
    ASSERT_TRUE(signIn());
    // The tuple keeps copies. The record itself is compared by its pointer, so a refused sign-in
    // may not even replace it with an equal one.
    const auto before = std::tuple(UserPart::Uid, UserPart::access_token, UserPart::userinfo);
    server_->faults().order({.on = "SignIn", .how = Fault::How::code, .amount = 14});
    EXPECT_FALSE(signIn());
    EXPECT_EQ(before, std::tuple(UserPart::Uid, UserPart::access_token, UserPart::userinfo));
}

TEST_F(Account, OnlyANewValueIsAnEvent) {
    ASSERT_TRUE(signIn());
    // Held from before the changes, to show at the end that they are made in this record and not
    // in a new one.
    const auto record = UserPart::userinfo;
    UserPart::Coin(UserPart::Coin());
    EXPECT_EQ(ear_.take(), "");
    UserPart::Coin(UserPart::Coin() + 7);
    // The event carries the -5 that was given, while the total ends at 0.
    UserPart::EXP(-5);
    EXPECT_EQ(ear_.take(), "CHANGE_COIN CHANGE_EXP=-5 ");
    EXPECT_EQ(UserPart::EXP(), 0);
    EXPECT_EQ(record->extend_info().balance_status().user_coin(), UserPart::Coin())
        << "whoever holds the record sees it";
}

TEST_F(Account, ARefusedChangeIsTakenBack) {
    ASSERT_TRUE(signIn());
    int toast = 0;
    AccountLink::instance().toastOfCode = [&toast](int code) { toast = code; };
    server_->faults().order({.on = "UpdateAccountBasicInfo", .how = Fault::How::code, .amount = 138});
    // The new value always differs from the old: 1 becomes 2, and anything else becomes 1. An
    // equal value might raise no event even when the change succeeds.
    const int before = UserPart::userinfo->basic_info().gender(), other = before == 1 ? 2 : 1;
    int shown = 0;
    EXPECT_FALSE(result([&](auto done) {
        UserPart::SetGender(other, [&, done](bool success) {
            // Noted inside the callback, as the old value is back by the time result returns. From
            // gender 1, shown is 2 and the record then says 1 again.
            shown = UserPart::userinfo->basic_info().gender();
            done(success);
        });
    }));
    EXPECT_EQ(shown, other) << "the caller hears of it first";
    EXPECT_EQ(UserPart::userinfo->basic_info().gender(), before);
    EXPECT_EQ(toast, 138);
    EXPECT_EQ(ear_.take(), "");
    EXPECT_TRUE(result([&](auto done) { UserPart::SetGender(other, done); }));
    EXPECT_EQ(ear_.take(), "CHANGE_GENDER ");
    // The toast callback refers to a local variable of this test, so it must not outlive it.
    AccountLink::instance() = {};
}

TEST_F(Account, RenamingCostsWhatItSaid) {
    ASSERT_TRUE(signIn());
    bool known = false;
    // The first answer is lost, so the callback can only come from a second request.
    server_->faults().order({.on = "GetUpdateDisplayNameCount", .how = Fault::How::drop});
    UserPart::InitRnamerInfo([&known] { known = true; });
    ASSERT_TRUE(stepUntil([&] { return known; })) << "asked again after a second";
    // Read once the terms are known and before the renaming, which changes both the diamonds and
    // the count.
    const int diamonds = UserPart::Diamond(), cost = UserPart::RenamerCost, count = UserPart::RenamerCount;
    ASSERT_TRUE(result([](auto done) { UserPart::Renamer("Zoë 🦊", done); }));
    EXPECT_EQ(UserPart::Name(), "Zoë 🦊");
    EXPECT_EQ(UserPart::Diamond(), diamonds - cost);
    EXPECT_EQ(UserPart::RenamerCount, count + 1);
}

TEST_F(Account, TheServersClockRunsOnByItself) {
    ASSERT_TRUE(signIn());
    // An error without a time must not set the clock back.
    server_->faults().order({.on = "GetSeverTime", .how = Fault::How::code, .amount = 1});
    bool known = false;
    TimerPart::update_time([&known] { known = true; });
    ASSERT_TRUE(stepUntil([&] { return known; }));
    const std::int64_t now = TimerPart::SERVICE_TIME_SECOND();
    EXPECT_GT(now, 1'600'000'000);
    // An age of exactly 300 still counts as within 300, while a time that lies ahead does not.
    EXPECT_TRUE(TimerPart::CheckTime(now - 300, 300));
    EXPECT_FALSE(TimerPart::CheckTime(now + 10, 300));
    EXPECT_EQ(TimerPart::CurSeconds() + TimerPart::NextSeconds(), TimerPart::DAY_SECONDS);

    std::string heard;
    TimerPart& clock = TimerPart::ins();
    // The later one is registered first, so "ab" shows that the due time sets the order. The
    // second "a" takes the place of the first under the same name, and "b" is still called
    // although "a" throws.
    clock.AddTimeListener("b", now + 2, [&] { heard += "b"; });
    clock.AddTimeListener("a", now + 1, [&] { heard += "replaced"; });
    clock.AddTimeListener("a", now + 1, [&] {
        heard += "a";
        throw std::runtime_error("one listener's fault is nobody else's");
    });
    ASSERT_TRUE(stepUntil([&] { return heard.size() == 2; }));
    EXPECT_EQ(heard, "ab");
}

}  // namespace
