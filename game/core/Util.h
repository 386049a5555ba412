// Small things that the whole game shares: reading configuration texts (a bad one gives 0, false or a zero
// vector, never an error), short number texts, and the placing of scene objects.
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
float ToFloat(std::string_view text); // no number: a mistake in the tables, and logged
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
std::vector<std::string_view> Split(std::string_view text, char separator); // empty parts too
std::vector<float> ToFloatArray(std::string_view text, char separator);
Vector4 ToVector(std::string_view text, char separator); // what is missing is 0

// ---- Numbers and moments ----
std::string SpiteDot(int64_t value);                 // 999999, 1000K, 1500M
DateTime ConvertUnixTimeToDateTime(int64_t seconds); // local
int64_t ConvertDateTimeToUnixTime(DateTime local);   // in milliseconds
int VersionToInt(); // 1.2.10 gives 1210: for the server's lists, never to tell which is newer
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
    return engine::Random::Pick(list);
}

// ---- Scene objects ----
void SetPosZero(Ref<SceneObject> object); // its place and rotation; the scale stays
void ClearChildImmediate(Ref<SceneObject> object);
void SetLayer(Ref<SceneObject> object, int layer, bool includeChild); // hidden children too
void SetTag(Ref<SceneObject> object, std::string_view tag, bool includeChild);

// ---- What rays hit ----
uint32_t HitLayer();     // guns
uint32_t HuntHitLayer(); // the bullet that flies in a hunt

} // namespace game::Util
