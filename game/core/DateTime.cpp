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

constexpr sys_days kFirstDay = sys_days(std::chrono::year(1) / 1 / 1);
// In microseconds.
constexpr int64_t kSecond = 1'000'000, kDay = 86'400 * kSecond;
constexpr int64_t kUnixStart = (sys_days() - kFirstDay).count() * kDay;
constexpr int64_t kYear10000 = (sys_days(std::chrono::year(10000) / 1 / 1) - kFirstDay).count() * kDay;

year_month_day DateOf(int64_t microseconds) {
    return kFirstDay + days(microseconds / kDay);
}

// Parses a date and time from left to right. Each function returns false if the text continues differently.
struct Reader {
    std::string_view remainingText;
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    double secondFraction = 0, zoneOffset = 0; // seconds

    bool ReadNumber(int& value) {
        size_t length = 0;
        for (value = 0; length < remainingText.size() && length < 9 && remainingText[length] >= '0' &&
                        remainingText[length] <= '9';
             ++length)
            value = value * 10 + (remainingText[length] - '0');
        remainingText.remove_prefix(length);
        return length > 0;
    }
    bool SkipCharacter(char expected) {
        if (remainingText.empty() || remainingText[0] != expected) return false;
        remainingText.remove_prefix(1);
        return true;
    }
    void SkipBlanks() {
        while (SkipCharacter(' ')) {
        }
    }

    // "2025-01-31", "2025/1/31" or "1/31/2025"
    bool ReadDate() {
        int parts[3] = {};
        size_t lengthBefore = remainingText.size();
        if (!ReadNumber(parts[0])) return false;
        bool isYearFirst = lengthBefore - remainingText.size() == 4;
        char separator = remainingText.starts_with('-') ? '-' : '/';
        if (!SkipCharacter(separator) || !ReadNumber(parts[1]) || !SkipCharacter(separator) ||
            !ReadNumber(parts[2]))
            return false;
        year = parts[isYearFirst ? 0 : 2];
        month = parts[isYearFirst ? 1 : 0];
        day = parts[isYearFirst ? 2 : 1];
        return year >= 1 && year <= 9999 && (std::chrono::year(year) / month / day).ok();
    }
    // "14:05", "14:05:06.25" or "2:05:06 PM"
    bool ReadTimeOfDay() {
        if (!ReadNumber(hour) || !SkipCharacter(':') || !ReadNumber(minute)) return false;
        if (SkipCharacter(':') && !ReadNumber(second)) return false;
        if (SkipCharacter('.'))
            for (double placeValue = 0.1;
                 !remainingText.empty() && remainingText[0] >= '0' && remainingText[0] <= '9';
                 placeValue /= 10) {
                secondFraction += placeValue * (remainingText[0] - '0');
                remainingText.remove_prefix(1);
            }
        SkipBlanks();
        if (remainingText == "AM" || remainingText == "PM") {
            if (hour < 1 || hour > 12) return false;
            hour = hour % 12 + (remainingText == "PM" ? 12 : 0);
            remainingText = {};
        }
        return hour <= 23 && minute <= 59 && second <= 59;
    }
    // Nothing, "Z" or "+02:00"
    bool ReadZone() {
        if (remainingText.empty() || remainingText == "Z") return true;
        int sign = SkipCharacter('+') ? 1 : SkipCharacter('-') ? -1 : 0, hours = 0, minutes = 0;
        if (sign == 0 || !ReadNumber(hours)) return false;
        if (SkipCharacter(':') && !ReadNumber(minutes)) return false;
        zoneOffset = sign * (hours * 60 + minutes) * 60;
        return remainingText.empty();
    }
};

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, double second) {
    sys_days date = std::chrono::year(year) / month / day;
    microseconds_ = (date - kFirstDay).count() * kDay + (hour * 60 + minute) * 60 * kSecond +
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
    auto unixSeconds = static_cast<time_t>(std::floor(ToUnix()));
    tm localTime{};
    localtime_r(&unixSeconds, &localTime);
    return AddSeconds(static_cast<double>(localTime.tm_gmtoff));
}

DateTime DateTime::LocalToUtc() const {
    tm localTime{};
    localTime.tm_year = Year() - 1900;
    localTime.tm_mon = Month() - 1;
    localTime.tm_mday = Day();
    localTime.tm_hour = Hour();
    localTime.tm_min = Minute();
    localTime.tm_sec = Second();
    localTime.tm_isdst = -1;
    mktime(&localTime); // also sets the UTC offset of that time
    // Where daylight saving time begins at midnight, that hour doesn't exist: the day begins when the clocks
    // change.
    const DateTime existingTime(localTime.tm_year + 1900, localTime.tm_mon + 1, localTime.tm_mday,
                                localTime.tm_hour, localTime.tm_min, localTime.tm_sec);
    return std::max(existingTime, *this).AddSeconds(-static_cast<double>(localTime.tm_gmtoff));
}

bool DateTime::Parse(std::string_view text, DateTime& time) {
    Reader reader{text};
    reader.SkipBlanks();
    if (!reader.ReadDate()) return false;
    if (!reader.SkipCharacter('T')) reader.SkipBlanks();
    if (!reader.remainingText.empty() && !(reader.ReadTimeOfDay() && reader.ReadZone())) return false;
    time = DateTime(reader.year, reader.month, reader.day, reader.hour, reader.minute,
                    reader.second + reader.secondFraction)
               .AddSeconds(-reader.zoneOffset);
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
    double maxSeconds = static_cast<double>(kYear10000) / kSecond;
    auto addedMicroseconds =
        static_cast<int64_t>(std::llround(std::clamp(seconds, -maxSeconds, maxSeconds) * kSecond));
    DateTime result;
    result.microseconds_ = std::clamp<int64_t>(microseconds_ + addedMicroseconds, 0, kYear10000 - 1);
    return result;
}

DateTime DateTime::AddDays(int days) const {
    return AddSeconds(days * 86400.0);
}

double DateTime::operator-(DateTime earlier) const {
    return static_cast<double>(microseconds_ - earlier.microseconds_) / kSecond;
}

} // namespace game

engine::Type engine::TypeMaker<game::DateTime>::Make() {
    static const TextAccess textAccess{
        [](void* field, std::string_view text) {
            return game::DateTime::Parse(text, *static_cast<game::DateTime*>(field));
        },
        [](const void* field) { return static_cast<const game::DateTime*>(field)->ToString(); },
    };
    Type type = BasicType<game::DateTime>(Type::Kind::Written, "DateTime");
    type.text = &textAccess;
    return type;
}
