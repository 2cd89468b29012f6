/*
 * Tells the time in milliseconds since 1970, from the machine or shifted to start at a given
 * moment. A shifted clock keeps only its distance from machineTime(), so it runs at the machine's
 * pace.
 */
#include "localserver/base/clock.h"

#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace localserver {

using namespace std::chrono;

std::int64_t machineTime() {
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

Clock clockFrom(const std::string& moment) {
    int y = 0, end = 0;
    unsigned m = 0, d = 0, h = 0, min = 0, s = 0;
    // %n stores how many characters were used and is not counted in the result. One letter after a
    // full moment still gives 6 fields, but end is 19 and the size 20, so it is refused.
    const int read = std::sscanf(moment.c_str(), "%4d-%2u-%2u %2u:%2u:%2u%n", &y, &m, &d, &h, &min, &s, &end);
    const year_month_day date = year(y) / month(m) / day(d);
    if (read != 6 || moment.size() != static_cast<std::size_t>(end) || !date.ok() || h > 23 || min > 59 || s > 59)
        throw std::invalid_argument("a clock is like \"2026-01-31 23:50:00\", not \"" + moment + "\"");
    const auto begun = sys_days(date) + hours(h) + minutes(min) + seconds(s);
    const std::int64_t ahead = milliseconds(begun.time_since_epoch()).count() - machineTime();
    return [ahead] { return machineTime() + ahead; };
}

}  // namespace localserver
