// Small helpers for the whole game: parsing configuration texts (invalid ones give 0, false or a zero vector,
// never an exception), short number texts, and placing scene objects.
#pragma once

#include <cmath>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"

namespace game::Util {

// ---- One value ----
int ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text); // logs an error if it isn't a number
bool ToBool(std::string_view text);   // only "true", in any letter case
inline bool ToBool(int number) {
    return number != 0;
}
DateTime ToDateTime(std::string_view text);
long long EnumValue(const EnumType& type, std::string_view text);
template <class E>
E ToEnum(std::string_view text) { // a member's name in any letter case, or its number
    return static_cast<E>(EnumValue(DescribeEnum(E{}), text));
}
template <class E>
E ToEnum(int number) {
    return static_cast<E>(number);
}

// ---- Lists written as text, with a separator ----
std::vector<std::string_view> Split(std::string_view text, char separator); // keeps empty parts
std::vector<float> ToFloatArray(std::string_view text, char separator);
Vector4 ToVector(std::string_view text, char separator); // missing numbers are 0

// ---- Numbers and times ----
std::string SpiteDot(int64_t value);                   // 999999, 1000K, 1500M
DateTime ConvertUnixTimeToDateTime(int64_t seconds);   // local
int64_t ConvertDateTimeToUnixTime(DateTime localTime); // in milliseconds
int VersionToInt(); // 1.2.10 gives 1210; doesn't tell which of two versions is newer
inline bool UtilEquals(float a, float b) {
    return std::abs(a - b) < 1e-6f;
}
inline bool Less(float a, float b) {
    return !UtilEquals(a, b) && a < b;
}
inline bool Greater(float a, float b) {
    return !UtilEquals(a, b) && a > b;
}
template <class T>
const T& Random(const std::vector<T>& list) {
    return Random::Pick(list);
}

// ---- Scene objects ----
void SetPosZero(Ref<SceneObject> object); // resets position and rotation, but not the scale
void ClearChildImmediate(Ref<SceneObject> object);
void SetLayer(Ref<SceneObject> object, int layer, bool includeChild); // also of hidden children
void SetTag(Ref<SceneObject> object, std::string_view tag, bool includeChild);

// ---- Masks of the layers that a ray can hit ----
uint32_t HitLayer();     // for the shots of all guns
uint32_t HuntHitLayer(); // for the flying bullet in a hunt

} // namespace game::Util
