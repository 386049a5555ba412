// The time as the server sees it. Dated rules (shop, tasks, seasons) use it, so that turning the device's
// clock gains nothing. Until the server has answered, the offset is 0 and the device's own time stands in.
#pragma once

#include <string>
#include <string_view>

#include "game/core/DateTime.h"

namespace game {

class TimeUtil {
  public:
    // `realtime`: corrected by the server's offset. `isUseUtc`: UTC, else local time.
    static DateTime GetServerTimeNow(bool realtime = true, bool isUseUtc = false);
    static DateTime GetLocalTimeNow(bool realtime, bool isUseUtc) {
        return GetServerTimeNow(realtime, isUseUtc);
    }
    static DateTime GetUtcTimeNow() { return GetServerTimeNow(true, true); }

    // The next moment at `hour`:00 of the corrected local time; tomorrow's when it is just that hour now.
    static DateTime GetTodayNoon(int hour);
    static DateTime GetServerTS(int64_t unixSeconds) {
        return DateTime::FromUnix(static_cast<double>(unixSeconds));
    }

    // A countdown in the words of the language text `key`, whose places are {0} days, {1} hours, {2} minutes,
    // {3} seconds.
    static std::string ToTimeFormat(double seconds, std::string_view key);

    // Takes the server's answer (UTC). False, and nothing changed, when it is no time.
    static bool SetServerTs(std::string_view time);
    static bool IsSync(); // the server has answered at least once
};

} // namespace game
