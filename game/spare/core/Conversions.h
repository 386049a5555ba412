// Values out of texts and back, durations, query strings: what Util lacks.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/Util.h"

namespace game {

struct AnyCase {
    bool operator()(const std::string& a, const std::string& b) const;
};
using QueryValues = std::map<std::string, std::string, AnyCase>;

namespace Util {

Color ToColor(std::string_view text, char separator); // white without a text
// A placement: `[0]` position, `[1]` Euler angles, `[2]` scale.
Matrix4 ToMatrix4x4(std::string_view text, char rows, char numbers);
inline Vector3 ToPostion(const Matrix4& placement) {
    return Vector3(placement[0]);
}
inline Vector3 ToRotation(const Matrix4& placement) {
    return Vector3(placement[1]);
}

} // namespace Util

namespace Conversions {

// ---- Reading ----
double ToDouble(std::string_view text);
Quaternion ToQuaternion(std::string_view text, char separator); // the identity without a text
Vector3 Vector3Parse(std::string_view text);                    // "1,2,3"; anything else throws
Matrix4 ToMatrix4x4(const Transform& placed); // its placement in the world, as `Util` has it
inline Vector3 ToLocalscale(const Matrix4& placement) {
    return Vector3(placement[2]);
}

// ---- Writing, so that the above reads it again ----
std::string ToDataString(Color color, char separator);
std::string ToDataString(Vector4 vector, char separator);
std::string ToDataString(Vector3 vector, char separator);
std::string ToDataString(Vector2 vector, char separator);
std::string ToDataString(const Matrix4& placement, char rows, char numbers);
std::string ToDatestring(Quaternion rotation, char separator);
std::string SpiteDot(int32_t value); // "-1,234,567", where `Util` shortens an int64_t
std::string GetLevelName(int level); // "IV"; from 11 on plain digits
std::string FormatIconPath(const std::string& name, std::string_view pathFormat);
std::string GetPairJson(const std::vector<std::pair<std::string, std::string>>& pairs); // a name twice throws
// What of a text is narrower than `len`, where letters beyond ASCII count as two.
std::string CutStringByte(std::string_view text, int len);

// ---- Durations in the player's words; "0" for none ----
std::string formatDateTime(double seconds);                    // 26 h 05 min, or 05 min 09 s
std::string formatDateTimeWithoutSecAndDay(double seconds);    // 26 h 05 min; never 00 min
std::string formatDateTimeWithOutSecond(double seconds);       // 1 day 02 h, or 02 h 05 min; never 00 min
std::string formatDateTimeToDay(double seconds, bool = {});    // 1 day 02 h 05 min 09 s
std::string formatDateTimeDayToSec(double seconds, bool = {}); // the two largest units

// ---- Numbers ----
int Clamp(int value, int from, int to); // in whichever order the ends come
float Clamp(float value, float from, float to);
// Degrees, counted from `from`; the result is -180 to 180.
Vector3 Clamp(Vector3 turn, Vector3 from, Vector3 to);
float Spite(float value, float from, float to); // the nearer end
float GetHorizontalDistance(Vector3 a, Vector3 b);

// ---- Queries: "?a=1&b=2", taken as they stand ----
QueryValues GetQueryString(std::string_view query); // a name that comes twice has both values: "1,2"
inline QueryValues GetQueryString(std::string_view query, std::string_view /*encoding*/, bool /*isEncoded*/) {
    return GetQueryString(query);
}
std::optional<std::string> GetHttpArgs(std::string_view url, const std::string& name);

} // namespace Conversions

namespace GameUtil {

int64_t ToLong(std::string_view text); // throws where Util gives 0
template <class E>
E ToEnum(std::string_view text) { // a member's exact name, or a number; anything else throws
    long long value = 0;
    return static_cast<E>(DescribeEnum(E{}).Find(text, value) ? value : ToLong(text));
}
std::string ToStr(std::string_view bytes);  // "0A-FF"
std::string ToBytes(std::string_view text); // in ASCII; what has no letter there becomes "?"
std::string GetStr(std::string_view text, char separator, int count); // the last parts
double GetGameRunTime(bool ignoreTimeScale);                          // seconds since the start

} // namespace GameUtil

} // namespace game
