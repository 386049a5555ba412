#include "game/core/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "engine/frame/Time.h"

namespace game {

namespace {

using std::chrono::days;
using std::chrono::microseconds;
using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr sys_days kZero = sys_days(std::chrono::year(1) / 1 / 1);
constexpr int64_t kSecond = 1'000'000, kDay = 86'400 * kSecond;
constexpr int64_t kUnixStart = (sys_days() - kZero).count() * kDay;
constexpr int64_t kEnd = (sys_days(std::chrono::year(10000) / 1 / 1) - kZero).count() * kDay;

year_month_day DateOf(int64_t time) {
    return kZero + days(time / kDay);
}

// Parses a date and time from left to right. Each function returns false if the text continues differently.
struct Reader {
    std::string_view rest;
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    double fraction = 0, zone = 0; // seconds

    bool Number(int& value) {
        size_t length = 0;
        for (value = 0; length < rest.size() && length < 9 && rest[length] >= '0' && rest[length] <= '9';
             ++length)
            value = value * 10 + (rest[length] - '0');
        rest.remove_prefix(length);
        return length > 0;
    }
    bool Take(char wanted) {
        if (rest.empty() || rest[0] != wanted) return false;
        rest.remove_prefix(1);
        return true;
    }
    void Blanks() {
        while (Take(' ')) {
        }
    }

    // "2025-01-31", "2025/1/31" or "1/31/2025"
    bool Date() {
        int parts[3] = {};
        size_t before = rest.size();
        if (!Number(parts[0])) return false;
        bool yearFirst = before - rest.size() == 4;
        char separator = rest.starts_with('-') ? '-' : '/';
        if (!Take(separator) || !Number(parts[1]) || !Take(separator) || !Number(parts[2])) return false;
        year = parts[yearFirst ? 0 : 2];
        month = parts[yearFirst ? 1 : 0];
        day = parts[yearFirst ? 2 : 1];
        return year >= 1 && year <= 9999 && (std::chrono::year(year) / month / day).ok();
    }
    // "14:05", "14:05:06.25" or "2:05:06 PM"
    bool TimeOfDay() {
        if (!Number(hour) || !Take(':') || !Number(minute)) return false;
        if (Take(':') && !Number(second)) return false;
        if (Take('.'))
            for (double place = 0.1; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; place /= 10) {
                fraction += place * (rest[0] - '0');
                rest.remove_prefix(1);
            }
        Blanks();
        if (rest == "AM" || rest == "PM") {
            if (hour < 1 || hour > 12) return false;
            hour = hour % 12 + (rest == "PM" ? 12 : 0);
            rest = {};
        }
        return hour <= 23 && minute <= 59 && second <= 59;
    }
    // Nothing, "Z" or "+02:00"
    bool Zone() {
        if (rest.empty() || rest == "Z") return true;
        int sign = Take('+') ? 1 : Take('-') ? -1 : 0, hours = 0, minutes = 0;
        if (sign == 0 || !Number(hours)) return false;
        if (Take(':') && !Number(minutes)) return false;
        zone = sign * (hours * 60 + minutes) * 60;
        return rest.empty();
    }
};

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, double second) {
    sys_days date = std::chrono::year(year) / month / day;
    microseconds_ = (date - kZero).count() * kDay + (hour * 60 + minute) * 60 * kSecond +
                    static_cast<int64_t>(std::floor(second * kSecond + 0.5));
}

DateTime DateTime::FromUnix(double seconds) {
    DateTime time;
    time.microseconds_ = kUnixStart;
    return time.AddSeconds(seconds);
}

double DateTime::ToUnix() const {
    return static_cast<double>(microseconds_ - kUnixStart) / kSecond;
}

DateTime DateTime::UtcNow() {
    return FromUnix(Time::UnixNow());
}
DateTime DateTime::Now() {
    return UtcNow().UtcToLocal();
}

DateTime DateTime::UtcToLocal() const {
    auto moment = static_cast<time_t>(std::floor(ToUnix()));
    tm local{};
    localtime_r(&moment, &local);
    return AddSeconds(static_cast<double>(local.tm_gmtoff));
}

DateTime DateTime::LocalToUtc() const {
    tm local{};
    local.tm_year = Year() - 1900;
    local.tm_mon = Month() - 1;
    local.tm_mday = Day();
    local.tm_hour = Hour();
    local.tm_min = Minute();
    local.tm_sec = Second();
    local.tm_isdst = -1;
    mktime(&local); // also sets the UTC offset of that time
    // Where daylight saving time begins at midnight, that hour doesn't exist: the day begins when the clocks
    // change.
    const DateTime there(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min,
                         local.tm_sec);
    return std::max(there, *this).AddSeconds(-static_cast<double>(local.tm_gmtoff));
}

bool DateTime::Parse(std::string_view text, DateTime& time) {
    Reader read{text};
    read.Blanks();
    if (!read.Date()) return false;
    if (!read.Take('T')) read.Blanks();
    if (!read.rest.empty() && !(read.TimeOfDay() && read.Zone())) return false;
    time = DateTime(read.year, read.month, read.day, read.hour, read.minute, read.second + read.fraction)
               .AddSeconds(-read.zone);
    return true;
}

std::string DateTime::ToString() const {
    char text[40];
    std::snprintf(text, sizeof(text), "%04d-%02d-%02d %02d:%02d:%02d", Year(), Month(), Day(), Hour(),
                  Minute(), Second());
    return text;
}

std::string DateTime::ToGeneralText() const {
    char text[40];
    std::snprintf(text, sizeof(text), "%d/%d/%d %d:%02d:%02d %s", Month(), Day(), Year(),
                  (Hour() + 11) % 12 + 1, Minute(), Second(), Hour() < 12 ? "AM" : "PM");
    return text;
}

int DateTime::Year() const {
    return static_cast<int>(DateOf(microseconds_).year());
}
int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(DateOf(microseconds_).month()));
}
int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(DateOf(microseconds_).day()));
}
int DateTime::Hour() const {
    return static_cast<int>(microseconds_ % kDay / (3600 * kSecond));
}
int DateTime::Minute() const {
    return static_cast<int>(microseconds_ / (60 * kSecond) % 60);
}
int DateTime::Second() const {
    return static_cast<int>(microseconds_ / kSecond % 60);
}

DateTime DateTime::Date() const {
    DateTime date;
    date.microseconds_ = microseconds_ - microseconds_ % kDay;
    return date;
}

DateTime DateTime::AddSeconds(double seconds) const {
    double most = static_cast<double>(kEnd) / kSecond;
    auto change = static_cast<int64_t>(std::llround(std::clamp(seconds, -most, most) * kSecond));
    DateTime moved;
    moved.microseconds_ = std::clamp<int64_t>(microseconds_ + change, 0, kEnd - 1);
    return moved;
}

DateTime DateTime::AddDays(int days) const {
    return AddSeconds(days * 86400.0);
}

double DateTime::operator-(DateTime earlier) const {
    return static_cast<double>(microseconds_ - earlier.microseconds_) / kSecond;
}

} // namespace game

engine::Type engine::TypeMaker<game::DateTime>::Make() {
    static const TextAccess access{
        [](void* field, std::string_view text) {
            return game::DateTime::Parse(text, *static_cast<game::DateTime*>(field));
        },
        [](const void* field) { return static_cast<const game::DateTime*>(field)->ToString(); },
    };
    Type type = BasicType<game::DateTime>(Type::Kind::Written, "DateTime");
    type.text = &access;
    return type;
}
