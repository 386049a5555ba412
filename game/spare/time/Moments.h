// Functions for times, dates and timers that `TimeUtil` and `Timer` lack.
#pragma once

#include <compare>
#include <memory>

#include "game/core/DateTime.h"
#include "game/time/TimeUtil.h"
#include "game/time/Timer.h"

namespace game {

struct TimeOfDay { // misnamed: a date without a time
    int Year, Month, Day;
    auto operator<=>(const TimeOfDay&) const = default;
};

namespace Util {

inline DateTime GetDateTime(TimeOfDay date) {
    return DateTime(date.Year, date.Month, date.Day);
}
inline TimeOfDay GetTimeOfDay(DateTime time) {
    return {time.Year(), time.Month(), time.Day()};
}

} // namespace Util

int operator-(TimeOfDay later, TimeOfDay earlier); // in days; also logs the result, as an error

namespace Moments {

// ---- The server's time, in UTC ----
int CompareLocalTimeTs(int64_t unixSeconds); // 1 = past, -1 = future, 0 = now
int GetDayOfYear();                          // 1 = January 1st
inline int GetDayOfMonth() {
    return TimeUtil::GetUtcTimeNow().Day();
}
inline int GetMonth() {
    return TimeUtil::GetUtcTimeNow().Month();
}
inline double GetTimeSpanUtcNow(int64_t since1970SecUtc) { // seconds
    return TimeUtil::GetUtcTimeNow() - TimeUtil::GetServerTS(since1970SecUtc);
}
inline DateTime GetDateTimeWithTimeZoneOffset(double offsetSec) {
    return TimeUtil::GetUtcTimeNow().AddSeconds(offsetSec);
}

// ---- Moments as numbers and texts ----
inline double GetTotalSecound(DateTime time) {
    return time.ToUnix();
}
inline DateTime TimeSpanToDateTime(int64_t unixSeconds) {
    return TimeUtil::GetServerTS(unixSeconds);
}
// Parses year, month, day, hour, minute and second, separated by `splitChar`. Throws for anything else.
DateTime Format(std::string_view strTime, char splitChar);

// ---- Timers ----
inline void SetRemainTimeToDefault(Timer& timer) {
    timer.remainTime = timer.defaultTime;
}
inline void ClearStartEvent(Timer& timer) {
    timer.OnStart.Clear();
}
inline void ClearCompleteEvent(Timer& timer) {
    timer.OnComplete.Clear();
}
void AutoKill(Timer& timer); // disposes of the timer when it ends, after its current listeners were called

} // namespace Moments

} // namespace game
