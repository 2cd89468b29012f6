#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "core/hub/part_base.h"
#include "engine/base/clock.h"

/// The server's clock, as well as the client knows it: the last answer plus the time that has passed since.
class TimerPart final : public PartBase {
  public:
    static constexpr std::int64_t DAY_SECONDS = 86400;

    static TimerPart& ins();

    /// Asks the server, again and again until it answers.
    static void update_time(std::function<void()> done = {});

    /// In nanoseconds.
    static std::int64_t SERVICE_TIME();
    static std::int64_t SERVICE_TIME_SECOND() { return timeToSeconds(SERVICE_TIME()); }
    static double SERVICE_TIME_SECOND_D() { return timeToSecondsD(SERVICE_TIME()); }
    /// Into the server's day, and to its end.
    static std::int64_t CurSeconds() { return SERVICE_TIME_SECOND() % DAY_SECONDS; }
    static std::int64_t NextSeconds() { return DAY_SECONDS - CurSeconds(); }
    static std::int64_t getServerAllDay();
    static std::int64_t getServerAllMinute();
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    /// As a date and time. Only the time of day is to be trusted: the years are counted from the server's first one.
    static std::chrono::sys_time<Ticks> SNow() {
        return std::chrono::sys_days(std::chrono::year(1) / 1 / 1) + Ticks(SERVICE_TIME() / NanosecondsPerTick);
    }

    static std::int64_t secondsToTime(double s) { return static_cast<std::int64_t>(s * 1e9); }
    static std::int64_t timeToSeconds(std::int64_t ns) { return ns / 1'000'000'000; }
    static double timeToSecondsD(std::int64_t ns) { return static_cast<double>(ns) / 1e9; }
    /// At least `bigger` seconds have passed since `lasttime`.
    static bool CheckTime(std::int64_t lasttime, std::int64_t bigger) {
        return SERVICE_TIME_SECOND() - lasttime >= bigger;
    }

    /// Runs the action when the server's clock reaches that second. One action for each key and second; it cannot be
    /// taken back, so it must bear that its owner is gone.
    void AddTimeListener(const std::string& key, std::int64_t time, std::function<void()> action);
    /// From now on UPDATA_TIME tells of every new day of the server.
    static void GetUpdataDataTime();

  private:
    TimerPart() = default;
    /// Looks for due listeners from now on. Again with each answer, because a client that starts anew has a new hub.
    void init();
    void runDue();

    static constexpr std::int64_t NanosecondsPerTick = 100;
    /// The last answer, and the local clock at that moment in steps of 100 ns: in nanoseconds it would not fit. Until
    /// there is one, time begins with the client.
    static inline std::int64_t service_time = 0, client_ticks = engine::utcTicks();

    std::map<std::int64_t, std::map<std::string, std::function<void()>>> timeListener;
};
