// A date and time of day, in microseconds. It has no time zone: the code that creates it decides between the
// device's local time and UTC. The default is year 1, which means "never".
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

class DateTime {
  public:
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, double second = 0);

    // The device's clock.
    static DateTime Now(); // local
    static DateTime UtcNow();
    static DateTime FromUnix(double seconds); // as UTC
    double ToUnix() const;                    // only if this is UTC
    // Both use the UTC offset that the device's time zone has at the converted time, not today's.
    DateTime UtcToLocal() const;
    DateTime LocalToUtc() const;

    // Accepts what stored rows, the time server and people write: "2025-01-31 12:00:00", "2025/1/31" or
    // "1/31/2025 12:00:00 PM", also with a "T", fractions or a time zone. If the text is anything else,
    // returns false and leaves `time` unchanged.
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
    int64_t microseconds_ = 0; // since the beginning of year 1
};

} // namespace game

// Rows, templates and archives store it as text.
template <>
struct engine::TypeMaker<game::DateTime> {
    static Type Make();
};
