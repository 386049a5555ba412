// A calendar date and time of day, to the microsecond. It knows no time zone: whoever makes one says whether
// the device's local clock or UTC is meant. The default is the zero date (year 1), which stands for "never".
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/reflect/Type.h"

namespace game {

class DateTime {
  public:
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, double second = 0);

    // The device's clock.
    static DateTime Now(); // local
    static DateTime UtcNow();
    static DateTime FromUnix(double seconds); // as UTC
    double ToUnix() const;                    // of a UTC moment
    // With the offset that the device's time zone has at that very moment.
    DateTime UtcToLocal() const;
    DateTime LocalToUtc() const;

    // What stored rows, the time server and people write: "2025-01-31 12:00:00", "2025/1/31", "1/31/2025
    // 12:00:00 PM", with "T", fractions or a zone behind it. False leaves `time` alone.
    static bool Parse(std::string_view text, DateTime& time);
    std::string ToString() const;      // "yyyy-MM-dd HH:mm:ss"
    std::string ToGeneralText() const; // "1/31/2025 12:00:00 PM"

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    DateTime Date() const; // midnight of that day

    DateTime AddSeconds(double seconds) const;
    DateTime AddDays(int days) const;
    double operator-(DateTime earlier) const; // seconds
    auto operator<=>(const DateTime&) const = default;

  private:
    int64_t microseconds_ = 0; // since the zero date
};

} // namespace game

// In rows, templates and archives a moment is written as text.
template <>
struct engine::TypeMaker<game::DateTime> {
    static Type Make();
};
