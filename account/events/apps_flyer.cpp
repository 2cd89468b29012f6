/*
 * Turns what the player does into named events and sends them to the phone over the native bridge.
 * Nearly everything ends in LogEvent, which serves both services; PayEvent goes to the attribution
 * service alone. Where the event depends on how often something has happened, count raises a
 * number in the preferences and logMilestone looks up whether that very number has an event.
 * Counters with today() in their key start anew each day, the others run on until the preferences
 * are removed, as LoginPart::migrate does.
 */
#include "account/events/apps_flyer.h"

#include <fmt/format.h>

#include <chrono>
#include <cstdio>
#include <ctime>

#include "account/events/firebase.h"
#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "engine/files/preferences.h"
#include "protocol/common/common.pb.h"

using engine::Preferences;
using nyFramework::nyNative;

namespace {

/// Events that are reported once, when their counter gets there.
using Milestones = std::map<std::int64_t, const char*>;

// A std::tm counts years from 1900 and months from 0. Both are shifted here to read like a
// calendar, so March 2024 is 2024 and 3 instead of 124 and 2. The result must not go back into
// functions that expect a normal std::tm.
std::tm localTime() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    local.tm_year += 1900;
    local.tm_mon += 1;
    return local;
}

// Part of counter keys, without padding: 5 March 2024 gives "202435". Another form would restart
// the counters of the running day.
std::string today() {
    const std::tm now = localTime();
    return fmt::format("{}{}{}", now.tm_year, now.tm_mon, now.tm_mday);
}

// Stores the raised number before returning it. The milestones at 1 rely on a key that was never
// written being read as 0.
std::int64_t count(const std::string& key) {
    const std::int64_t counted = Preferences::integer(key) + 1;
    Preferences::set(key, counted);
    return counted;
}

// Only an exact hit reports. With 1 and 10 in the table, the counts 2 to 9 send nothing.
void logMilestone(std::int64_t counted, const Milestones& milestones) {
    if (const auto reached = milestones.find(counted); reached != milestones.end())
        SDK::AppsFlyer::LogEvent(reached->second);
}

/// "Game 1v1 Start 3": the third match of that kind today.
void logMatch(const std::string& type, const char* moment, std::int64_t counted) {
    static const std::map<std::string, const char*> names{
        {SDK::AppsFlyer::TwoPlayers, "1v1"}, {SDK::AppsFlyer::FourPlayers, "2v2"}, {SDK::AppsFlyer::ForCoins, "gold"}};
    // A type without a short name is counted by the callers but sends no event.
    if (const auto name = names.find(type); name != names.end())
        SDK::AppsFlyer::LogEvent(fmt::format("Game {} {} {}", name->second, moment, counted));
}

/// Reported with the fourth result of a row and each that follows.
void logStreak(const char* counter, const char* other, const char* event, const char* field) {
    constexpr std::int64_t LongEnough = 4;
    const std::int64_t streak = count(counter);
    // A win ends a row of losses and the other way round, so after each result one of the two
    // counters is 0.
    Preferences::set(other, 0);
    if (streak >= LongEnough) SDK::AppsFlyer::LogEvent(event, {{field, std::to_string(streak)}});
}

// Reads the year, month and day and leaves the hour that follows them alone. "2024_3_5_14" read on
// 6 March 2024 gives 1. Text that does not fit gives -1, which matches no milestone.
std::int64_t daysSince(const std::string& registration) {
    using namespace std::chrono;
    int year = 0;
    unsigned month = 0, day = 0;
    if (std::sscanf(registration.c_str(), "%d_%u_%u", &year, &month, &day) != 3) return -1;
    // Calendar days are compared, not spans of 24 hours: registered at 23:00, the player is at day
    // 1 two hours later. Both dates are local and treated alike, so a change to summer time does
    // not matter.
    const auto midnight = [](int y, unsigned m, unsigned d) {
        return sys_days(std::chrono::year(y) / std::chrono::month(m) / std::chrono::day(d));
    };
    const std::tm now = localTime();
    return (midnight(now.tm_year, static_cast<unsigned>(now.tm_mon), static_cast<unsigned>(now.tm_mday)) -
            midnight(year, month, day))
        .count();
}

}  // namespace

namespace SDK {

void AppsFlyer::Init() {
    nyNative::AddListener("appsflyer", [](const nlohmann::json&) {});
}

void AppsFlyer::LogEvent(const std::string& event, std::map<std::string, std::string> data) {
    // Written last, so it replaces an entry of that name in the caller's data.
    data["event"] = event;
    nyNative::SendToNative("appsflyer", "logevent", data);
    // These two names have calls of their own at Firebase and must match the texts used in Login
    // below. Other events arrive there by name alone, without their data.
    if (event == "Register success")
        Firebase::SignUP();
    else if (event == "Login")
        Firebase::Login();
    else
        Firebase::LogEvent(event);
}

// --- the account -----------------------------------------------------------------------------------------------------

void AppsFlyer::Login() {
    constexpr const char* Registration = "register_time";
    // On the day of registration the difference is 0, so a new player sends "Register success" and
    // "Login" but no milestone.
    if (!Preferences::has(Registration)) {
        const std::tm now = localTime();
        Preferences::set(Registration, fmt::format("{}_{}_{}_{}", now.tm_year, now.tm_mon, now.tm_mday, now.tm_hour));
        LogEvent("Register success");
    }
    // Depends on the date and not on a counter, so every sign-in on that day sends it again.
    logMilestone(daysSince(Preferences::text(Registration)), {{1, "Register day2"}, {2, "Register day3"}});
    LogEvent("Login");
}

void AppsFlyer::Guide(int step) {
    if (step >= 1 && step <= 10) LogEvent(fmt::format("New Step 1-{}", step));
}

void AppsFlyer::UpdateExp() {
    constexpr const char* Highest = "UserLevel";
    constexpr int LastReported = 16, TiersOfRank = 4;
    const int level = UserPart::Level();
    // The default of -1 lets level 0 count as a first step up. A level lost and regained is not
    // reported twice.
    if (Preferences::integer(Highest, -1) >= level) return;
    Preferences::set(Highest, level);
    // Four levels make a rank, and the second number falls within it: level 0 gives 1-4, level 5
    // gives 2-3, level 16 gives 5-4. Higher levels are stored but not reported.
    if (level <= LastReported)
        LogEvent(fmt::format("Rank Achievement-{}-{}", level / TiersOfRank + 1, TiersOfRank - level % TiersOfRank));
}

void AppsFlyer::UnLock(int id) {
    // The id itself takes the place of the count; other ids send nothing.
    logMilestone(id, {{20001, "unlock fresh"}, {20002, "unlock hammer"}, {30001, "unlock turntable"}});
}

void AppsFlyer::SignIn() {
    // The key has no date in it, so this counts all gifts taken, and from the fourth on nothing is
    // sent.
    logMilestone(count("SignIn"), {{1, "Daily checkin 1st"}, {2, "Daily checkin 2nd"}, {3, "Daily checkin 3rd"}});
}

void AppsFlyer::TurnTable(bool free) {
    LogEvent(free ? "Daily TurnTable" : "Diamond TurnTable");
}

void AppsFlyer::BingFacebook() {
    LogEvent("Facebook bind");
}

void AppsFlyer::BingGoogle() {
    LogEvent("Google bind");
}

void AppsFlyer::LikeInGameEnd() {
    LogEvent("like in settlement");
}

void AppsFlyer::LikeInSocial() {
    LogEvent("like in social");
}

// --- matches ---------------------------------------------------------------------------------------------------------

void AppsFlyer::MatchGame(const std::string& type) {
    // The day and the type are in the second key, as in "202435_MatchPlayCount1v1Game", while the
    // total runs on over days and types.
    const std::int64_t total = count("MatchGameCount"), ofType = count(today() + "_MatchPlayCount" + type);
    logMilestone(total, {{1, "New Game played 1"}});
    logMatch(type, "Start", ofType);
}

void AppsFlyer::GamePlay(const std::string& type) {
    const std::int64_t ofDay = count(today() + "_GamePlayCount"), ofType = count(today() + "_GamePlayCount" + type),
                       total = count("GamePlayCount");
    // An event named after a range is sent once, on entering it: the tenth match of the day sends
    // "Daily Match 10-29", the eleventh nothing.
    logMilestone(
        ofDay,
        {{1, "Daily Match 1-9"}, {10, "Daily Match 10-29"}, {30, "Daily Match 30-99"}, {100, "Daily Match 100+"}});
    logMilestone(
        total, {{1, "Game played 1"}, {2, "Game played 2-49"}, {50, "Game played 50-199"}, {200, "Game played 200+"}});
    logMatch(type, "end", ofType);
}

void AppsFlyer::PlayWithFriendStart() {
    LogEvent("Game Friend Start");
    logMilestone(count("PlayWithFriendStart_Count"), {{3, "Game friend 3 times"}});
}

void AppsFlyer::PlayWithFriendEnd() {
    LogEvent("Game Friend End");
}

void AppsFlyer::GameWin() {
    logStreak("WinCount", "LoseCount", "WinStreak 3 times", "win");
}

void AppsFlyer::GameLose() {
    logStreak("LoseCount", "WinCount", "LossStreak 3 times", "lose");
}

void AppsFlyer::UseProp() {
    logMilestone(count("UsePropCount"), {{5, "Use Items 5 times"}});
}

// --- what he buys ----------------------------------------------------------------------------------------------------

void AppsFlyer::BuyProp() {
    // Counts all purchases, not those of one day, since the key carries no date.
    logMilestone(count("BuyPropCount"),
                 {{1, "Daily Deal"}, {10, "Daily Deal 10-29"}, {30, "Daily Deal 30-99"}, {100, "Daily Deal 100+"}});
}

void AppsFlyer::ExchangeCoin(int) {
    LogEvent("coins exchange time");
}

void AppsFlyer::GetFirstPay() {
    LogEvent("get 1st topup gift");
}

void AppsFlyer::PayEvent(const Common::DeliveryMsg& msg) {
    Loger::Debug("============== 充值结果");
    Loger::Debug(AUtils::PrintInfo(msg));
    // In its shortest form: 0.99, whatever the locale.
    nyNative::SendToNative("appsflyer", "payevent",
                           {{"af_revenue", fmt::to_string(msg.price())}, {"af_currency", msg.currency()}});
}

}  // namespace SDK
