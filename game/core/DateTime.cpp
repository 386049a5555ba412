#include "game/core/DateTime.h"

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

// Reads whole numbers and the characters between them.
struct Reader {
    std::string_view rest;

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
    return FromUnix(engine::Time::UnixNow());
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
    mktime(&local); // fills in the offset of that moment
    return AddSeconds(-static_cast<double>(local.tm_gmtoff));
}

bool DateTime::Parse(std::string_view text, DateTime& time) {
    Reader reader{text};
    reader.Blanks();
    int first = 0, second = 0, third = 0, hour = 0, minute = 0, whole = 0;
    double fraction = 0, zone = 0;
    size_t length = reader.rest.size();
    if (!reader.Number(first)) return false;
    bool yearFirst = length - reader.rest.size() == 4;
    char separator = reader.rest.empty() ? 0 : reader.rest[0];
    if ((separator != '-' && separator != '/') || !reader.Take(separator) || !reader.Number(second) ||
        !reader.Take(separator) || !reader.Number(third))
        return false;
    int year = yearFirst ? first : third, month = yearFirst ? second : first,
        day = yearFirst ? third : second;

    if (!reader.Take('T')) reader.Blanks();
    if (!reader.rest.empty()) {
        if (!reader.Number(hour) || !reader.Take(':') || !reader.Number(minute)) return false;
        if (reader.Take(':') && !reader.Number(whole)) return false;
        if (reader.Take('.'))
            for (double place = 0.1; !reader.rest.empty() && reader.rest[0] >= '0' && reader.rest[0] <= '9';
                 place /= 10) {
                fraction += place * (reader.rest[0] - '0');
                reader.rest.remove_prefix(1);
            }
        reader.Blanks();
        if (reader.rest == "AM" || reader.rest == "PM") {
            if (hour < 1 || hour > 12) return false;
            hour = hour % 12 + (reader.rest == "PM" ? 12 : 0);
        } else if (!reader.rest.empty() && reader.rest != "Z") {
            int sign = reader.Take('+') ? 1 : reader.Take('-') ? -1 : 0, hours = 0, minutes = 0;
            if (sign == 0 || !reader.Number(hours)) return false;
            if (reader.Take(':') && !reader.Number(minutes)) return false;
            if (!reader.rest.empty()) return false;
            zone = sign * (hours * 60 + minutes) * 60;
        }
    }
    year_month_day date = std::chrono::year(year) / month / day;
    if (year < 1 || year > 9999 || !date.ok() || hour > 23 || minute > 59 || whole > 59) return false;
    time = DateTime(year, month, day, hour, minute, whole + fraction).AddSeconds(-zone);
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
