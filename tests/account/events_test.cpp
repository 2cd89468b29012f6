/*
 * Checks which events AppsFlyer reports, and with which values, for logins, purchases, games and
 * streaks. The fixture opens Preferences in a temporary folder and installs a SilentHost, whose
 * list of sent messages the tests read. The counts behind the events carry over from call to call
 * within a test, so the order of the calls matters. Reading through heard or after also empties
 * the list, and tests that need a message's values look at host->sent directly.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "engine/files/preferences.h"
#include "engine/host/host_bridge.h"
#include "protocol/common/common.pb.h"
#include "tests/support/temp_folder.h"

namespace {

using engine::Preferences;
using namespace SDK;
using Events = std::vector<std::string>;

/// A device on which nothing has happened yet, and a phone that notes the events.
class AppsFlyerEvents : public testing::Test {
  protected:
    AppsFlyerEvents() {
        Preferences::open(folder.path);
        auto owned = std::make_unique<engine::SilentHost>();
        // The bridge takes over ownership, so this pointer is good only until setInstance replaces
        // the host in the destructor.
        host = owned.get();
        engine::HostBridge::setInstance(std::move(owned));
    }
    ~AppsFlyerEvents() override {
        // Both are shared by the whole process and have to be undone here. The folder member is
        // destroyed after this body, so Preferences are closed before their folder goes.
        engine::HostBridge::setInstance(nullptr);
        Preferences::close();
    }

    /// What the attribution service has heard since the last question.
    Events heard() {
        Events events;
        for (const auto& message : host->sent)
            if (message.key == "appsflyer") events.push_back(message.values.at("event"));
        // Messages with other keys, such as firebase, are dropped here as well, so a test that
        // wants them must not call heard first.
        host->sent.clear();
        return events;
    }
    template <class Event>
    Events after(int times, Event event) {
        for (int i = 0; i < times; ++i) event();
        return heard();
    }

    TempFolder folder{"events"};
    engine::SilentHost* host;
};

TEST_F(AppsFlyerEvents, CountDaysSinceTheRegistration) {
    EXPECT_EQ(after(1, AppsFlyer::Login), (Events{"Register success", "Login"}));
    EXPECT_EQ(after(1, AppsFlyer::Login), Events{"Login"});
    const auto registered = [](int daysAgo) {
        // The day in the event counts from 1: registered one day ago gives day2, two days ago
        // gives day3, and three days ago gives no such event.
        const std::time_t then = std::time(nullptr) - daysAgo * 24 * 3600;
        const std::tm* day = std::localtime(&then);
        // tm_year counts from 1900 and tm_mon from 0, hence the two corrections. The numbers are
        // not padded: 5 March 2024 becomes 2024_3_5_23.
        Preferences::set("register_time", std::to_string(day->tm_year + 1900) + "_" + std::to_string(day->tm_mon + 1) +
                                              "_" + std::to_string(day->tm_mday) + "_23");
    };
    registered(1);
    EXPECT_EQ(after(1, AppsFlyer::Login), (Events{"Register day2", "Login"}));
    registered(2);
    EXPECT_EQ(after(1, AppsFlyer::Login), (Events{"Register day3", "Login"}));
    registered(3);
    EXPECT_EQ(after(1, AppsFlyer::Login), Events{"Login"});
}

TEST_F(AppsFlyerEvents, TellTheAnalyticsServiceToo) {
    AppsFlyer::Login();
    AppsFlyer::GameWin();
    AppsFlyer::UnLock(20002);
    Events twins;
    // A message without values is listed by its method alone. With values it needs an item_name,
    // as at throws when the key is missing.
    for (const auto& message : host->sent)
        if (message.key == "firebase")
            twins.push_back(message.method + (message.values.empty() ? "" : ":" + message.values.at("item_name")));
    EXPECT_EQ(twins, (Events{"signup", "login", "logevent:unlock hammer"}));
}

TEST_F(AppsFlyerEvents, ComeWithTheRightNumber) {
    // Four sign-ins bring only three events, so the fourth is silent. Likewise six used items
    // bring a single one.
    EXPECT_EQ(after(4, AppsFlyer::SignIn), (Events{"Daily checkin 1st", "Daily checkin 2nd", "Daily checkin 3rd"}));
    EXPECT_EQ(after(6, AppsFlyer::UseProp), Events{"Use Items 5 times"});
    EXPECT_EQ(after(30, AppsFlyer::BuyProp), (Events{"Daily Deal", "Daily Deal 10-29", "Daily Deal 30-99"}));
    EXPECT_EQ(after(1, [] { AppsFlyer::MatchGame(AppsFlyer::FourPlayers); }),
              (Events{"New Game played 1", "Game 2v2 Start 1"}));
    // The first game brings three events and the second two: the daily range is told once, while
    // the count of games for gold is told each time.
    EXPECT_EQ(after(2, [] { AppsFlyer::GamePlay(AppsFlyer::ForCoins); }),
              (Events{"Daily Match 1-9", "Game played 1", "Game gold end 1", "Game played 2-49", "Game gold end 2"}));
    EXPECT_EQ(after(3, AppsFlyer::PlayWithFriendStart).size(), 4u);
    EXPECT_EQ(after(1, [] { AppsFlyer::Guide(11); }), Events{});
}

TEST_F(AppsFlyerEvents, ReportStreaksFromTheFourthResultOn) {
    EXPECT_EQ(after(3, AppsFlyer::GameWin), Events{});
    // Called without after, which would empty the list before the win value can be read. The list
    // holds only this win, since the three silent ones were cleared.
    AppsFlyer::GameWin();
    EXPECT_EQ(host->sent.front().values.at("win"), "4");
    // Two events come back from one more win because the fourth one is still in the list.
    EXPECT_EQ(after(1, AppsFlyer::GameWin), (Events{"WinStreak 3 times", "WinStreak 3 times"}));
    // A loss sets the count back, so three further wins are silent again.
    AppsFlyer::GameLose();
    EXPECT_EQ(after(3, AppsFlyer::GameWin), Events{});
}

TEST_F(AppsFlyerEvents, WritePricesInTheirShortestForm) {
    Common::DeliveryMsg delivery;
    // The double has to come out as 0.99 and not padded to 0.990000. Comparing the whole map also
    // rules out additional values.
    delivery.set_price(.99);
    delivery.set_currency("USD");
    AppsFlyer::PayEvent(delivery);
    EXPECT_EQ(host->sent.at(0).values, (engine::HostBridge::Values{{"af_revenue", "0.99"}, {"af_currency", "USD"}}));
}

}  // namespace
