// More conversions than `Util` has: between values and text, durations, and query strings.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/Util.h"

namespace game {

struct CaseInsensitiveLess {
    bool operator()(const std::string& a, const std::string& b) const;
};
using QueryValues = std::map<std::string, std::string, CaseInsensitiveLess>;

namespace Util {

Color ToColor(std::string_view text, char separator); // white if `text` is empty
// Returns a transform as rows: `[0]` position, `[1]` Euler angles, `[2]` scale.
Matrix4 ToMatrix4x4(std::string_view text, char rowSeparator, char numberSeparator);
inline Vector3 ToPostion(const Matrix4& transformRows) {
    return Vector3(transformRows[0]);
}
inline Vector3 ToRotation(const Matrix4& transformRows) {
    return Vector3(transformRows[1]);
}

} // namespace Util

namespace Conversions {

// ---- Reading ----
double ToDouble(std::string_view text);
Quaternion ToQuaternion(std::string_view text, char separator); // identity if `text` is empty
Vector3 Vector3Parse(std::string_view text);                    // "1,2,3"; throws if a number is missing
// Returns the world transform, in the same form as `Util::ToMatrix4x4`.
Matrix4 ToMatrix4x4(const Transform& transform);
inline Vector3 ToLocalscale(const Matrix4& transformRows) {
    return Vector3(transformRows[2]);
}

// ---- Writing, in the formats that the functions above read ----
std::string ToDataString(Color color, char separator);
std::string ToDataString(Vector4 vector, char separator);
std::string ToDataString(Vector3 vector, char separator);
std::string ToDataString(Vector2 vector, char separator);
std::string ToDataString(const Matrix4& transformRows, char rowSeparator, char numberSeparator);
std::string ToDatestring(Quaternion rotation, char separator);
std::string SpiteDot(int32_t value); // "1,234,567"; `Util::SpiteDot` returns "1234K"
std::string GetLevelName(int level); // "IV"; plain digits above 10
std::string FormatIconPath(const std::string& name, std::string_view pathFormat);
// Returns a JSON object in the order of `pairs`. Throws for a duplicate name.
std::string GetPairJson(const std::vector<std::pair<std::string, std::string>>& pairs);
// Returns the beginning of `text` that is narrower than `len`. Non-ASCII characters are two units wide.
std::string CutStringByte(std::string_view text, int len);

// ---- Durations in the player's language; "0" if the time is up ----
std::string formatDateTime(double seconds);                    // 26 h 05 min, or 05 min 09 s
std::string formatDateTimeWithoutSecAndDay(double seconds);    // 26 h 05 min; 00 min becomes 01
std::string formatDateTimeWithOutSecond(double seconds);       // 1 day 02 h or 02 h 05 min; 00 min becomes 01
std::string formatDateTimeToDay(double seconds, bool = {});    // 1 day 02 h 05 min 09 s
std::string formatDateTimeDayToSec(double seconds, bool = {}); // the two largest units

// ---- Numbers ----
int Clamp(int value, int from, int to); // `from` may be greater than `to`
float Clamp(float value, float from, float to);
// Returns the angles `from` + `angles`, but at least `from` and at most `to`. In degrees; angles above 180
// become negative.
Vector3 Clamp(Vector3 angles, Vector3 from, Vector3 to);
float Spite(float value, float from, float to); // returns the nearer of `from` and `to`
float GetHorizontalDistance(Vector3 a, Vector3 b);

// ---- Query strings ("?a=1&b=2"); escapes such as %20 aren't decoded ----
QueryValues GetQueryString(std::string_view query); // a repeated name gets all its values: "1,2"
inline QueryValues GetQueryString(std::string_view query, std::string_view /*encoding*/, bool /*isEncoded*/) {
    return GetQueryString(query);
}
std::optional<std::string> GetHttpArgs(std::string_view url, const std::string& name);

} // namespace Conversions

namespace GameUtil {

int64_t ToLong(std::string_view text); // throws if it isn't a number; `Util::ToLong` returns 0
template <class E>
E ToEnum(std::string_view text) { // a member's exact name or a number; throws for anything else
    long long value = 0;
    return static_cast<E>(DescribeEnum(E{}).Find(text, value) ? value : ToLong(text));
}
std::string ToStr(std::string_view bytes);                            // "0A-FF"
std::string ToBytes(std::string_view text);                           // as ASCII; other characters become "?"
std::string GetStr(std::string_view text, char separator, int count); // the last `count` parts
double GetGameRunTime(bool ignoreTimeScale);                          // in seconds since the start

} // namespace GameUtil

} // namespace game
