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
T ParseNumberOrThrow(std::string_view text) {
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size() ||
        !std::isfinite(static_cast<double>(value)))
        throw std::invalid_argument("\"" + ForLog(text) + "\" is no number");
    return value;
}

std::string JoinNumbers(std::initializer_list<float> numbers, char separator) {
    std::string text;
    for (float number : numbers) text += ToText(number) + separator;
    text.pop_back();
    return text;
}

struct Duration {
    explicit Duration(double seconds) : totalSeconds(static_cast<int64_t>(std::min(seconds, 1e15))) {}
    const int64_t totalSeconds;

    std::string DaysText() const { return FormatText("{0}{1} ", totalSeconds / 86400, Words("Member10")); }
    std::string HoursText(int64_t hours) const { return FormatText("{0:D2}{1} ", hours, Words("mp28")); }
    std::string TotalHoursText() const { return HoursText(totalSeconds / 3600); }
    std::string HoursOfDayText() const { return HoursText(totalSeconds / 3600 % 24); }
    std::string MinutesText(int64_t minMinutes = 0) const {
        return FormatText("{0:D2}{1} ", std::max(totalSeconds / 60 % 60, minMinutes), Words("mp29"));
    }
    std::string SecondsText() const { return FormatText("{0:D2}{1}", totalSeconds % 60, Words("mp30")); }
    bool HasDays() const { return totalSeconds >= 86400; }
    bool HasHours() const { return totalSeconds >= 3600; }
};

template <class F>
std::string FormatDuration(double seconds, F&& format) {
    return seconds <= 0 ? "0" : format(Duration(seconds));
}

} // namespace

Color Util::ToColor(std::string_view text, char separator) {
    std::vector<float> channels = ToFloatArray(text, separator);
    if (text.empty() || channels.size() < 3) return {};
    return {channels[0], channels[1], channels[2], channels.size() > 3 ? channels[3] : 1};
}

Matrix4 Util::ToMatrix4x4(std::string_view text, char rowSeparator, char numberSeparator) {
    Matrix4 transformRows(0);
    std::vector<std::string_view> rowTexts = Split(text, rowSeparator);
    for (size_t i = 0; i < rowTexts.size() && i < 4; ++i)
        transformRows[static_cast<int>(i)] = ToVector(rowTexts[i], numberSeparator);
    return transformRows;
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
    const Vector4 components = Util::ToVector(text, separator);
    return text.empty() ? kIdentity : Quaternion(components.w, components.x, components.y, components.z);
}

Vector3 Conversions::Vector3Parse(std::string_view text) {
    const std::vector<std::string_view> components = Util::Split(text, ',');
    if (components.size() < 3) throw std::invalid_argument("\"" + ForLog(text) + "\" is no vector");
    return {ParseNumberOrThrow<float>(components[0]), ParseNumberOrThrow<float>(components[1]),
            ParseNumberOrThrow<float>(components[2])};
}

Matrix4 Conversions::ToMatrix4x4(const Transform& transform) {
    return {Vector4(transform.Position(), 0), Vector4(transform.EulerAngles(), 0),
            Vector4(transform.LossyScale(), 0), Vector4(0)};
}

int64_t GameUtil::ToLong(std::string_view text) {
    return ParseNumberOrThrow<int64_t>(text);
}

// ---- Writing ----

std::string Conversions::ToDataString(Color color, char separator) {
    return JoinNumbers({color.r, color.g, color.b, color.a}, separator);
}
std::string Conversions::ToDataString(Vector4 vector, char separator) {
    return JoinNumbers({vector.x, vector.y, vector.z, vector.w}, separator);
}
std::string Conversions::ToDataString(Vector3 vector, char separator) {
    return JoinNumbers({vector.x, vector.y, vector.z}, separator);
}
std::string Conversions::ToDataString(Vector2 vector, char separator) {
    return JoinNumbers({vector.x, vector.y}, separator);
}
std::string Conversions::ToDatestring(Quaternion rotation, char separator) {
    return JoinNumbers({rotation.x, rotation.y, rotation.z, rotation.w}, separator);
}
std::string Conversions::ToDataString(const Matrix4& transformRows, char rowSeparator, char numberSeparator) {
    return ToDataString(transformRows[0], numberSeparator) + rowSeparator +
           ToDataString(transformRows[1], numberSeparator) + rowSeparator +
           ToDataString(transformRows[2], numberSeparator);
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
    const std::u32string characters = FromUtf8(text);
    size_t characterCount = 0;
    for (int width = 0; characterCount < characters.size(); ++characterCount)
        if ((width += characters[characterCount] < 128 ? 1 : 2) >= len) break;
    return ToUtf8(std::u32string_view(characters).substr(0, characterCount));
}

std::string GameUtil::ToStr(std::string_view bytes) {
    return fmt::format("{:02X}", fmt::join(std::vector<unsigned char>(bytes.begin(), bytes.end()), "-"));
}

std::string GameUtil::ToBytes(std::string_view text) {
    std::string bytes;
    for (char32_t character : FromUtf8(text)) bytes += character < 128 ? static_cast<char>(character) : '?';
    return bytes;
}

std::string GameUtil::GetStr(std::string_view text, char separator, int count) {
    size_t start = text.size() + 1;
    for (; count > 0 && start > 0; --count) start = start < 2 ? 0 : text.rfind(separator, start - 2) + 1;
    return std::string(start > text.size() ? "" : text.substr(start));
}

double GameUtil::GetGameRunTime(bool ignoreTimeScale) {
    return ignoreTimeScale ? Time::realTime : Time::time;
}

// ---- Durations ----

std::string Conversions::formatDateTime(double seconds) {
    return FormatDuration(seconds, [](const Duration& duration) {
        return duration.HasHours() ? duration.TotalHoursText() + duration.MinutesText()
                                   : duration.MinutesText() + duration.SecondsText();
    });
}
std::string Conversions::formatDateTimeWithoutSecAndDay(double seconds) {
    return FormatDuration(seconds, [](const Duration& duration) {
        return duration.TotalHoursText() + duration.MinutesText(1);
    });
}
std::string Conversions::formatDateTimeWithOutSecond(double seconds) {
    return FormatDuration(seconds, [](const Duration& duration) {
        return duration.HasDays() ? duration.DaysText() + duration.HoursOfDayText()
                                  : duration.HoursOfDayText() + duration.MinutesText(1);
    });
}
std::string Conversions::formatDateTimeToDay(double seconds, bool) {
    return FormatDuration(seconds, [](const Duration& duration) {
        return (duration.HasDays() ? duration.DaysText() : "") +
               (duration.HasHours() ? duration.HoursOfDayText() : "") + duration.MinutesText() +
               duration.SecondsText();
    });
}
std::string Conversions::formatDateTimeDayToSec(double seconds, bool) {
    return FormatDuration(seconds, [](const Duration& duration) {
        return duration.HasDays()    ? duration.DaysText() + duration.HoursOfDayText()
               : duration.HasHours() ? duration.HoursOfDayText() + duration.MinutesText()
                                     : duration.MinutesText() + duration.SecondsText();
    });
}

// ---- Numbers ----

int Conversions::Clamp(int value, int from, int to) {
    return std::clamp(value, std::min(from, to), std::max(from, to));
}
float Conversions::Clamp(float value, float from, float to) {
    return std::clamp(value, std::min(from, to), std::max(from, to));
}
Vector3 Conversions::Clamp(Vector3 angles, Vector3 from, Vector3 to) {
    Vector3 clampedAngles;
    for (int axis = 0; axis < 3; ++axis) {
        const float shiftedAngle = angles[axis] + from[axis];
        clampedAngles[axis] = shiftedAngle < from[axis] ? from[axis] : std::min(shiftedAngle, to[axis]);
        if (clampedAngles[axis] > 180) clampedAngles[axis] -= 360;
    }
    return clampedAngles;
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
    std::string pairsText(query);
    std::erase(pairsText, '?');
    if (pairsText.empty()) return values;
    for (std::string_view pair : Util::Split(pairsText, '&')) {
        const std::vector<std::string_view> nameAndValue = Util::Split(pair, '=');
        const std::string_view value = nameAndValue.size() > 1 ? nameAndValue[1] : "";
        auto [namedValue, isNew] = values.try_emplace(std::string(nameAndValue[0]), value);
        if (!isNew) namedValue->second.append(",").append(value);
    }
    return values;
}

std::optional<std::string> Conversions::GetHttpArgs(std::string_view url, const std::string& name) {
    url = url.substr(0, url.find('#'));
    const size_t queryStart = url.find('?');
    if (queryStart == std::string_view::npos) return {};
    const QueryValues values = GetQueryString(url.substr(queryStart));
    const auto found = values.find(name);
    return found == values.end() ? std::nullopt : std::optional(found->second);
}

} // namespace game
