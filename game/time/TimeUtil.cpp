#include "game/time/TimeUtil.h"

#include <algorithm>

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/time/NetTimeService.h"

namespace game {

namespace {

struct ServerClock : Singleton<ServerClock> {
    int64_t deviceSecondsAhead = 0; // by which the device's clock is ahead of the server's; whole seconds
    bool isSync = false;

    // Returns false for an implausible time, such as the lowest or highest value that a server can send.
    bool SetTime(DateTime serverTime) {
        if (serverTime.Year() < 2000 || serverTime.Year() > 2999) return false;
        deviceSecondsAhead = static_cast<int64_t>(DateTime::UtcNow() - serverTime);
        return isSync = true;
    }
};

} // namespace

// ---- Now ----

DateTime TimeUtil::GetServerTimeNow(bool realtime, bool isUseUtc) {
    DateTime now = DateTime::UtcNow();
    if (realtime) now = now.AddSeconds(-static_cast<double>(ServerClock::Instance().deviceSecondsAhead));
    // Convert after the correction, because the UTC offset depends on the date (daylight saving time).
    return isUseUtc ? now : now.UtcToLocal();
}

// ---- Days and remaining time ----

DateTime TimeUtil::GetTodayNoon(int hour) {
    DateTime now = GetServerTimeNow(true, false), todayAtHour = now.Date().AddSeconds(hour * 3600);
    return todayAtHour > now ? todayAtHour : todayAtHour.AddDays(1);
}

bool TimeUtil::IsTimeRefresh(int hour) {
    DateTime now = DateTime::Now();
    return now >= now.Date().AddSeconds(hour * 3600);
}

bool TimeUtil::IsOverDayFromTime(int64_t unixSeconds) {
    return DateTime::Now().Date() > GetServerTS(unixSeconds).Date();
}

double TimeUtil::GetRemainTimeWithSince1970SecUtc(int64_t since1970SecUtc, double expireSec) {
    double elapsed = GetUtcTimeNow() - GetServerTS(since1970SecUtc);
    return elapsed <= 0 ? expireSec : std::max(expireSec - elapsed, 0.0);
}

// ---- Time windows ----

bool TimeUtil::GetIsTimeIn(DateTime timeStart, DateTime timeEnd, bool useUtc, bool isCheckServer) {
    return GetIsTimeAfter(timeStart, useUtc, isCheckServer) && GetLocalTimeNow(useUtc, false) <= timeEnd;
}

bool TimeUtil::GetIsTimeAfter(DateTime timeStart, bool useUtc, bool isCheckServer) {
    return (IsSync() || !isCheckServer) && GetLocalTimeNow(useUtc, false) >= timeStart;
}

void TimeUtil::GetIsTimeIn(DateTime timeStart, DateTime timeEnd, std::function<void(bool)> act_result,
                           bool isStrongNet) {
    if (!IsSync()) act_result(false);
    auto reportResult = [=] { act_result(GetIsTimeIn(timeStart, timeEnd, false, true)); };
    if (!isStrongNet) return reportResult();
    NetTimeService::Instance().GetNetTime([reportResult](const std::string&) { reportResult(); },
                                          [act_result](const std::string&) { act_result(false); });
}

// ---- Countdowns as text ----

std::string TimeUtil::ToTimeFormat(double seconds, std::string_view key) {
    auto wholeSeconds = static_cast<int64_t>(seconds);
    int64_t days = wholeSeconds / 86400;
    return FormatText(Words(key), days, wholeSeconds / 3600 - days * 24, wholeSeconds % 3600 / 60,
                      wholeSeconds % 60);
}

std::string TimeUtil::GetRefreshTime(double seconds) {
    auto wholeSeconds = static_cast<int64_t>(std::max(seconds, 0.0));
    return FormatText("{0:D2}:{1:D2}:{2:D2}", wholeSeconds / 3600, wholeSeconds % 3600 / 60,
                      wholeSeconds % 60);
}

std::string TimeUtil::ToDateTime(double seconds) {
    auto wholeSeconds = static_cast<int64_t>(seconds);
    return FormatText("{0}:{1:D2}", wholeSeconds / 60, wholeSeconds % 60);
}

// ---- The server's answer ----

bool TimeUtil::SetServerTs(std::string_view time) {
    DateTime serverTime;
    return DateTime::Parse(time, serverTime) && ServerClock::Instance().SetTime(serverTime);
}

void TimeUtil::SetServerTS(int64_t unixSeconds) {
    ServerClock::Instance().SetTime(GetServerTS(unixSeconds));
}

bool TimeUtil::IsSync() {
    return ServerClock::Instance().isSync;
}

int64_t Util::ConvertDateTimeToUnixTime() {
    return static_cast<int64_t>(TimeUtil::GetUtcTimeNow().ToUnix());
}

} // namespace game
