// The current time, corrected by the time server. The shop, tasks and seasons use it, so that players gain
// nothing by changing the device's clock. Until the server has answered, the device's own time is used.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "game/core/DateTime.h"

namespace game {

class TimeUtil {
  public:
    // ---- Now ----
    // `realtime`: corrected by the server's offset. `isUseUtc`: UTC, else local time.
    static DateTime GetServerTimeNow(bool realtime = true, bool isUseUtc = false);
    static DateTime GetLocalTimeNow(bool realtime, bool isUseUtc) {
        return GetServerTimeNow(realtime, isUseUtc);
    }
    static DateTime GetUtcTimeNow() { return GetServerTimeNow(true, true); }
    static double GetLocalTS() { return GetUtcTimeNow().ToUnix(); }
    static DateTime GetServerTS(int64_t unixSeconds) {
        return DateTime::FromUnix(static_cast<double>(unixSeconds));
    }

    // ---- Days and remaining time ----
    // Returns the next time at which it is `hour`:00 in corrected local time. If that is right now, returns
    // tomorrow's.
    static DateTime GetTodayNoon(int hour);
    static bool IsTimeRefresh(int hour);                // it is `hour`:00 or later, by the device's clock
    static bool IsOverDayFromTime(int64_t unixSeconds); // that time's UTC date is before today's local date
    // Returns how many of the `expireSec` seconds after `since1970SecUtc` remain: 0 to `expireSec`.
    static double GetRemainTimeWithSince1970SecUtc(int64_t since1970SecUtc, double expireSec);

    // ---- Time windows; both limits are inclusive ----
    // `useUtc` is misnamed: true compares with the local time as corrected by the server, false with the
    // device's own. `isCheckServer`: returns false until the server has answered.
    static bool GetIsTimeIn(DateTime timeStart, DateTime timeEnd, bool useUtc, bool isCheckServer);
    static bool GetIsTimeAfter(DateTime timeStart, bool useUtc, bool isCheckServer);
    // `isStrongNet`: waits for the time server. If the server has never answered, calls `act_result(false)`
    // at once, in addition to the real result.
    static void GetIsTimeIn(DateTime timeStart, DateTime timeEnd, std::function<void(bool)> act_result,
                            bool isStrongNet);

    // ---- Countdowns as text ----
    // Fills the placeholders of the language text `key`: {0} days, {1} hours, {2} minutes, {3} seconds.
    static std::string ToTimeFormat(double seconds, std::string_view key);
    static std::string GetRefreshTime(double seconds); // 01:02:05
    static std::string ToDateTime(double seconds);     // 2:05

    // ---- The server's answer ----
    // Sets the server's time, in UTC. Returns false and changes nothing if the text isn't a plausible time.
    static bool SetServerTs(std::string_view time);
    static void SetServerTS(int64_t unixSeconds);
    static bool IsSync(); // the server has answered at least once
};

namespace Util {

int64_t ConvertDateTimeToUnixTime(); // the server's current time, in Unix seconds

} // namespace Util

} // namespace game
