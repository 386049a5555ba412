// The time as the server sees it. Dated rules (shop, tasks, seasons) use it, so that turning the device's
// clock gains nothing. Until the server has answered, the offset is 0 and the device's own time stands in.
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

    // ---- Days, and what is left of a while ----
    // The next moment at `hour`:00 of the corrected local time; tomorrow's when it is just that hour now.
    static DateTime GetTodayNoon(int hour);
    static bool IsTimeRefresh(int hour);                // it is `hour`:00 or later on the device
    static bool IsOverDayFromTime(int64_t unixSeconds); // that was on an earlier day
    // Never more than `expireSec`, never below 0.
    static double GetRemainTimeWithSince1970SecUtc(int64_t since1970SecUtc, double expireSec);

    // ---- Time windows, both ends included ----
    // `useUtc`: the corrected local time, else the device's own. `isCheckServer`: no while the server has not
    // answered.
    static bool GetIsTimeIn(DateTime timeStart, DateTime timeEnd, bool useUtc, bool isCheckServer);
    static bool GetIsTimeAfter(DateTime timeStart, bool useUtc, bool isCheckServer);
    // `isStrongNet`: waits for the time server. Before its first answer there is a "no" at once in any case.
    static void GetIsTimeIn(DateTime timeStart, DateTime timeEnd, std::function<void(bool)> act_result,
                            bool isStrongNet);

    // ---- Countdowns as text ----
    // In the words of the language text `key`, whose places are {0} days, {1} hours, {2} minutes, {3}
    // seconds.
    static std::string ToTimeFormat(double seconds, std::string_view key);
    static std::string GetRefreshTime(double seconds); // 01:02:05
    static std::string ToDateTime(double seconds);     // 2:05

    // ---- The server's answer ----
    // UTC. False, and nothing changed, when it is no time, or none that can be now.
    static bool SetServerTs(std::string_view time);
    static void SetServerTS(int64_t unixSeconds);
    static bool IsSync(); // the server has answered at least once
};

namespace Util {

int64_t ConvertDateTimeToUnixTime(); // the server's now, in seconds

} // namespace Util

} // namespace game
