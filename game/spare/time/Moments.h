// Smaller questions to clocks, timers and dates: what TimeUtil and Timer lack.
#pragma once

#include <compare>
#include <memory>

#include "game/core/DateTime.h"
#include "game/time/TimeUtil.h"
#include "game/time/Timer.h"

namespace game {

struct TimeOfDay { // a calendar date without a time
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

int operator-(TimeOfDay later, TimeOfDay earlier); // whole days; logged, too

namespace Moments {

// ---- The server's time, in UTC ----
int CompareLocalTimeTs(int64_t unixSeconds); // 1: that was before now; -1: it comes; 0: it is now
int GetDayOfYear();                          // the first is 1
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
// Year, month, day, hour, minute and second, with this between them. Anything else throws.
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
void AutoKill(Timer& timer); // it stops for good once it has run down; after all who listen now

} // namespace Moments

} // namespace game
