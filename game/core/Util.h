// Small things that the whole game shares: reading configuration texts (a bad one gives 0, false, white or a
// zero vector, never an error), short number texts, lists, and the placing of scene objects.
#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/Layers.h"
#include "engine/scene/World.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"
#include "game/core/TimeOfDay.h"

namespace engine {
class Image;
}

namespace game {

struct ChestData;

class Util {
  public:
    // ---- One value ----
    static int ToInt(std::string_view text);
    static int64_t ToLong(std::string_view text);
    static float ToFloat(std::string_view text); // no number: a mistake in the tables, and logged
    static bool ToBool(std::string_view text);   // only "true", in any letter case
    static bool ToBool(int number) { return number != 0; }
    static DateTime ToDateTime(std::string_view text);
    template <class E>
    static E ToEnum(std::string_view text) { // a member's name in any letter case, or its number
        return static_cast<E>(EnumValue(DescribeEnum(E{}), text));
    }
    template <class E>
    static E ToEnum(int number) {
        return static_cast<E>(number);
    }

    // ---- Lists written as text, with a separator ----
    static Vector4 ToVector(std::string_view text, char separator); // what is missing is 0
    static Color ToColor(std::string_view text, char separator);
    static std::vector<float> ToFloatArray(std::string_view text, char separator);
    static std::vector<std::string_view> Split(std::string_view text, char separator); // empty parts too
    // A placement: `[0]` position, `[1]` Euler angles, `[2]` scale.
    static Matrix4 ToMatrix4x4(std::string_view text, char rows, char numbers);
    static Vector3 ToPostion(const Matrix4& placement) { return Vector3(placement[0]); }
    static Vector3 ToRotation(const Matrix4& placement) { return Vector3(placement[1]); }

    // ---- Numbers and moments ----
    static std::string SpiteDot(int64_t value);                 // 999999, 1000K, 1500M
    static DateTime ConvertUnixTimeToDateTime(int64_t seconds); // local
    static int64_t ConvertDateTimeToUnixTime(DateTime local);   // in milliseconds
    static int64_t ConvertDateTimeToUnixTime();                 // the server's now, in seconds
    static DateTime GetDateTime(TimeOfDay date) { return DateTime(date.Year, date.Month, date.Day); }
    static TimeOfDay GetTimeOfDay(DateTime time) { return {time.Year(), time.Month(), time.Day()}; }
    static int VersionToInt(); // 1.2.10 gives 1210: for the server's lists, never to tell which is newer
    static bool UtilEquals(float a, float b) { return std::abs(a - b) < 1e-6f; }
    static bool Less(float a, float b) { return !UtilEquals(a, b) && a < b; }
    static bool Greater(float a, float b) { return !UtilEquals(a, b) && a > b; }
    static float GetDistance(Vector3 a, Vector3 b) { return glm::length(a - b); }

    // ---- Lists ----
    template <class T, class F>
    static T Find(const std::vector<T>& list, F&& fits) { // none, or an empty record, when none fits
        auto found = std::find_if(list.begin(), list.end(), fits);
        return found == list.end() ? T{} : *found;
    }
    template <class T>
    static bool IsNullOrEmpty(const std::vector<T>& list) { // also when all that it holds is gone
        if constexpr (std::is_constructible_v<bool, T> && !std::is_arithmetic_v<T>)
            return std::none_of(list.begin(), list.end(), [](const T& each) { return bool(each); });
        else
            return list.empty();
    }
    template <class T>
    static void Clear(std::vector<T>& list) { // it keeps its length
        std::fill(list.begin(), list.end(), T{});
    }
    template <class Map>
    static void Add(Map& map, const typename Map::value_type& pair) {
        if (!map.insert(pair).second) throw std::invalid_argument("a key is added twice");
    }
    template <class T>
    static void Move(std::vector<T>& list, const T& value, size_t target) {
        auto from = std::find(list.begin(), list.end(), value), to = list.begin() + static_cast<long>(target);
        if (from == list.end() || target >= list.size()) return;
        if (from < to)
            std::rotate(from, from + 1, to + 1);
        else
            std::rotate(to, from, from + 1);
    }
    template <class T>
    static void RemoveBack(std::vector<T>& list, const T& value) {
        auto last = std::find(list.rbegin(), list.rend(), value);
        if (last != list.rend()) list.erase(std::next(last).base());
    }
    template <class T>
    static const T& Random(const std::vector<T>& list) {
        return engine::Random::Pick(list);
    }

    // ---- Scene objects ----
    // Takes the parent's place and rotation; the scale stays as it looks.
    static void SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent);
    static void SetPosZero(Ref<SceneObject> object);
    static std::string GetPathInScene(Ref<SceneObject> object) { return object->Path(); }
    static void ClearChildImmediate(Ref<SceneObject> object);
    template <class T>
    static Ref<T> FindParent(Ref<SceneObject> object) { // above it, not on it
        SceneObject* parent = object->Parent();
        return parent ? parent->NearestAbove<T>() : nullptr;
    }
    static void OnActive(Ref<SceneObject> object, bool active) { object->SetActive(active); }
    static void SetLayer(Ref<SceneObject> object, int layer, bool includeChild); // hidden children too
    static void SetLayerForChildren(Ref<SceneObject> object, int layer);         // only active ones
    static void SetTag(Ref<SceneObject> object, std::string_view tag, bool includeChild);
    template <class T>
    static Ref<T> AddOrGetComponent(Ref<SceneObject> object) {
        return object->GetOrAdd<T>();
    }

    // Shows the sprite at `path` below "Assets/HotRes/" as soon as it is loaded.
    static void LoadSprite(Ref<Image> image, const std::string& path);

    // ---- What rays hit ----
    static uint32_t BuildLayer();         // ground and walls: blood, falling bodies
    static uint32_t SceneColliderLayer(); // the aiming ruler
    static uint32_t EyeJudgeLayer();      // the aiming ruler's search for a target
    static uint32_t HitLayer();           // guns
    static uint32_t HuntHitLayer();       // the bullet that flies in a hunt

    // ---- For the player ----
    static void ShowNetLoginErrorTip(const std::string& error);
    static Color GetSilkColor(const ChestData& chest); // the ribbon of a chest's quality

  private:
    static long long EnumValue(const EnumType& type, std::string_view text);
};

class Tools {
  public:
    static bool RandomValue(float chance); // 1 always, 0 never
};

} // namespace game
