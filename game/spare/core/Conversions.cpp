#include "game/spare/core/Conversions.h"

#include <charconv>
#include <cmath>

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <nlohmann/json.hpp>
#include <strings.h>

#include "engine/base/Utf8.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"

namespace game {

namespace {

template <class T>
T ParseStrictly(std::string_view text) {
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size() ||
        !std::isfinite(static_cast<double>(value)))
        throw std::invalid_argument("\"" + ForLog(text) + "\" is no number");
    return value;
}

std::string Joined(std::initializer_list<float> numbers, char separator) {
    std::string text;
    for (float number : numbers) text += ToText(number) + separator;
    text.pop_back();
    return text;
}

struct Duration {
    explicit Duration(double length) : s(static_cast<int64_t>(std::min(length, 1e15))) {}
    const int64_t s;

    std::string Days() const { return FormatText("{0}{1} ", s / 86400, Words("Member10")); }
    std::string Hours(int64_t hours) const { return FormatText("{0:D2}{1} ", hours, Words("mp28")); }
    std::string AllHours() const { return Hours(s / 3600); }
    std::string HoursOfDay() const { return Hours(s / 3600 % 24); }
    std::string Minutes(int64_t atLeast = 0) const {
        return FormatText("{0:D2}{1} ", std::max(s / 60 % 60, atLeast), Words("mp29"));
    }
    std::string Seconds() const { return FormatText("{0:D2}{1}", s % 60, Words("mp30")); }
    bool HasDays() const { return s >= 86400; }
    bool HasHours() const { return s >= 3600; }
};

template <class F>
std::string FormatDuration(double seconds, F&& tell) {
    return seconds <= 0 ? "0" : tell(Duration(seconds));
}

} // namespace

Color Util::ToColor(std::string_view text, char separator) {
    std::vector<float> parts = ToFloatArray(text, separator);
    if (text.empty() || parts.size() < 3) return {};
    return {parts[0], parts[1], parts[2], parts.size() > 3 ? parts[3] : 1};
}

Matrix4 Util::ToMatrix4x4(std::string_view text, char rows, char numbers) {
    Matrix4 placement(0);
    std::vector<std::string_view> parts = Split(text, rows);
    for (size_t i = 0; i < parts.size() && i < 4; ++i)
        placement[static_cast<int>(i)] = ToVector(parts[i], numbers);
    return placement;
}

bool CaseInsensitiveLess::operator()(const std::string& a, const std::string& b) const {
    return strcasecmp(a.c_str(), b.c_str()) < 0;
}

// ---- Reading ----

double Conversions::ToDouble(std::string_view text) {
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    return isNumber && std::isfinite(value) ? value : 0;
}

Quaternion Conversions::ToQuaternion(std::string_view text, char separator) {
    const Vector4 parts = Util::ToVector(text, separator);
    return text.empty() ? kIdentity : Quaternion(parts.w, parts.x, parts.y, parts.z);
}

Vector3 Conversions::Vector3Parse(std::string_view text) {
    const std::vector<std::string_view> parts = Util::Split(text, ',');
    if (parts.size() < 3) throw std::invalid_argument("\"" + ForLog(text) + "\" is no vector");
    return {ParseStrictly<float>(parts[0]), ParseStrictly<float>(parts[1]), ParseStrictly<float>(parts[2])};
}

Matrix4 Conversions::ToMatrix4x4(const Transform& placed) {
    return {Vector4(placed.Position(), 0), Vector4(placed.EulerAngles(), 0), Vector4(placed.LossyScale(), 0),
            Vector4(0)};
}

int64_t GameUtil::ToLong(std::string_view text) {
    return ParseStrictly<int64_t>(text);
}

// ---- Writing ----

std::string Conversions::ToDataString(Color color, char separator) {
    return Joined({color.r, color.g, color.b, color.a}, separator);
}
std::string Conversions::ToDataString(Vector4 vector, char separator) {
    return Joined({vector.x, vector.y, vector.z, vector.w}, separator);
}
std::string Conversions::ToDataString(Vector3 vector, char separator) {
    return Joined({vector.x, vector.y, vector.z}, separator);
}
std::string Conversions::ToDataString(Vector2 vector, char separator) {
    return Joined({vector.x, vector.y}, separator);
}
std::string Conversions::ToDatestring(Quaternion rotation, char separator) {
    return Joined({rotation.x, rotation.y, rotation.z, rotation.w}, separator);
}
std::string Conversions::ToDataString(const Matrix4& placement, char rows, char numbers) {
    return ToDataString(placement[0], numbers) + rows + ToDataString(placement[1], numbers) + rows +
           ToDataString(placement[2], numbers);
}

std::string Conversions::SpiteDot(int32_t value) {
    return Grouped(value);
}

std::string Conversions::GetLevelName(int level) {
    constexpr const char* kNames[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    return level >= 1 && level <= 10 ? kNames[level - 1] : std::to_string(level);
}

std::string Conversions::FormatIconPath(const std::string& name, std::string_view pathFormat) {
    return FormatText(pathFormat, name);
}

std::string Conversions::GetPairJson(const std::vector<std::pair<std::string, std::string>>& pairs) {
    nlohmann::ordered_json json = nlohmann::ordered_json::object();
    for (const auto& [name, value] : pairs) {
        if (json.contains(name)) throw std::invalid_argument("a name is given twice");
        json[name] = value;
    }
    return OneLine(json);
}

std::string Conversions::CutStringByte(std::string_view text, int len) {
    if (static_cast<int>(text.size()) < len) return std::string(text);
    const std::u32string letters = FromUtf8(text);
    size_t kept = 0;
    for (int width = 0; kept < letters.size(); ++kept)
        if ((width += letters[kept] < 128 ? 1 : 2) >= len) break;
    return ToUtf8(std::u32string_view(letters).substr(0, kept));
}

std::string GameUtil::ToStr(std::string_view bytes) {
    return fmt::format("{:02X}", fmt::join(std::vector<unsigned char>(bytes.begin(), bytes.end()), "-"));
}

std::string GameUtil::ToBytes(std::string_view text) {
    std::string bytes;
    for (char32_t letter : FromUtf8(text)) bytes += letter < 128 ? static_cast<char>(letter) : '?';
    return bytes;
}

std::string GameUtil::GetStr(std::string_view text, char separator, int count) {
    size_t from = text.size() + 1;
    for (; count > 0 && from > 0; --count) from = from < 2 ? 0 : text.rfind(separator, from - 2) + 1;
    return std::string(from > text.size() ? "" : text.substr(from));
}

double GameUtil::GetGameRunTime(bool ignoreTimeScale) {
    return ignoreTimeScale ? Time::realTime : Time::time;
}

// ---- Durations ----

std::string Conversions::formatDateTime(double seconds) {
    return FormatDuration(seconds, [](const Duration& t) {
        return t.HasHours() ? t.AllHours() + t.Minutes() : t.Minutes() + t.Seconds();
    });
}
std::string Conversions::formatDateTimeWithoutSecAndDay(double seconds) {
    return FormatDuration(seconds, [](const Duration& t) { return t.AllHours() + t.Minutes(1); });
}
std::string Conversions::formatDateTimeWithOutSecond(double seconds) {
    return FormatDuration(seconds, [](const Duration& t) {
        return t.HasDays() ? t.Days() + t.HoursOfDay() : t.HoursOfDay() + t.Minutes(1);
    });
}
std::string Conversions::formatDateTimeToDay(double seconds, bool) {
    return FormatDuration(seconds, [](const Duration& t) {
        return (t.HasDays() ? t.Days() : "") + (t.HasHours() ? t.HoursOfDay() : "") + t.Minutes() +
               t.Seconds();
    });
}
std::string Conversions::formatDateTimeDayToSec(double seconds, bool) {
    return FormatDuration(seconds, [](const Duration& t) {
        return t.HasDays()    ? t.Days() + t.HoursOfDay()
               : t.HasHours() ? t.HoursOfDay() + t.Minutes()
                              : t.Minutes() + t.Seconds();
    });
}

// ---- Numbers ----

int Conversions::Clamp(int value, int from, int to) {
    return std::clamp(value, std::min(from, to), std::max(from, to));
}
float Conversions::Clamp(float value, float from, float to) {
    return std::clamp(value, std::min(from, to), std::max(from, to));
}
Vector3 Conversions::Clamp(Vector3 turn, Vector3 from, Vector3 to) {
    Vector3 held;
    for (int axis = 0; axis < 3; ++axis) {
        const float t = turn[axis] + from[axis];
        held[axis] = t < from[axis] ? from[axis] : std::min(t, to[axis]);
        if (held[axis] > 180) held[axis] -= 360;
    }
    return held;
}
float Conversions::Spite(float value, float from, float to) {
    return to - value > value - from ? from : to;
}
float Conversions::GetHorizontalDistance(Vector3 a, Vector3 b) {
    return std::hypot(a.x - b.x, a.z - b.z);
}

// ---- Queries ----

QueryValues Conversions::GetQueryString(std::string_view query) {
    QueryValues values;
    std::string text(query);
    std::erase(text, '?');
    if (text.empty()) return values;
    for (std::string_view pair : Util::Split(text, '&')) {
        const std::vector<std::string_view> sides = Util::Split(pair, '=');
        const std::string_view value = sides.size() > 1 ? sides[1] : "";
        auto [place, isNew] = values.try_emplace(std::string(sides[0]), value);
        if (!isNew) place->second.append(",").append(value);
    }
    return values;
}

std::optional<std::string> Conversions::GetHttpArgs(std::string_view url, const std::string& name) {
    url = url.substr(0, url.find('#'));
    const size_t mark = url.find('?');
    if (mark == std::string_view::npos) return {};
    const QueryValues values = GetQueryString(url.substr(mark));
    const auto found = values.find(name);
    return found == values.end() ? std::nullopt : std::optional(found->second);
}

} // namespace game
