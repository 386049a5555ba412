#include "game/core/Util.h"

#include <charconv>
#include <cmath>
#include <optional>
#include <strings.h>

#include "engine/base/Log.h"
#include "engine/scene/Layers.h"
#include "engine/services/Application.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"

namespace game {

namespace {

std::string_view Trim(std::string_view text) {
    size_t start = text.find_first_not_of(" \t\r\n");
    return start == std::string_view::npos ? ""
                                           : text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
}

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    if (!std::isfinite(static_cast<double>(value))) return {}; // from_chars accepts "nan" and "inf"
    return value;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

} // namespace

// ---- Reading texts ----

int Util::ToInt(std::string_view text) {
    return ParseNumber<int>(text).value_or(0);
}
int64_t Util::ToLong(std::string_view text) {
    return ParseNumber<int64_t>(text).value_or(0);
}

float Util::ToFloat(std::string_view text) {
    if (text.empty()) return 0;
    std::optional<float> value = ParseNumber<float>(text);
    if (!value) GameDebug::LogError(FormatText("{0} 不能转为float,请检查配置是否有错误", text));
    return value.value_or(0.0f);
}

bool Util::ToBool(std::string_view text) {
    return EqualIgnoringCase(Trim(text), "true");
}

DateTime Util::ToDateTime(std::string_view text) {
    DateTime time;
    DateTime::Parse(text, time);
    return time;
}

long long Util::EnumValue(const EnumType& type, std::string_view text) {
    for (const auto& [name, value] : type.Members())
        if (EqualIgnoringCase(name, Trim(text))) return value;
    return ToInt(text);
}

std::vector<std::string_view> Util::Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t start = 0, end; start <= text.size(); start = end + 1) {
        end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
    }
    return parts;
}

std::vector<float> Util::ToFloatArray(std::string_view text, char separator) {
    std::vector<float> numbers;
    for (std::string_view part : Split(text, separator)) numbers.push_back(ToFloat(part));
    return numbers;
}

Vector4 Util::ToVector(std::string_view text, char separator) {
    Vector4 vector(0);
    std::vector<float> numbers = ToFloatArray(text, separator);
    for (size_t i = 0; i < numbers.size() && i < 4; ++i) vector[static_cast<int>(i)] = numbers[i];
    return vector;
}

// ---- Numbers and times ----

std::string Util::SpiteDot(int64_t value) {
    if (value < 1'000'000) return std::to_string(value);
    constexpr const char* kUnits[] = {"K", "M", "B", "T"};
    int unit = 0;
    for (value /= 1000; value >= 1'000'000 && unit < 3; ++unit) value /= 1000;
    return std::to_string(value).substr(0, 6) + kUnits[unit];
}

DateTime Util::ConvertUnixTimeToDateTime(int64_t seconds) {
    return DateTime::FromUnix(static_cast<double>(seconds)).UtcToLocal();
}

int64_t Util::ConvertDateTimeToUnixTime(DateTime localTime) {
    return static_cast<int64_t>(localTime.LocalToUtc().ToUnix() * 1000);
}

int Util::VersionToInt() {
    std::string digits;
    for (char c : Application::Version())
        if (c >= '0' && c <= '9') digits += c;
    Log::Info("VersionToInt" + digits);
    return ToInt(digits);
}

// ---- Scene objects ----

void Util::SetPosZero(Ref<SceneObject> object) {
    object->transform->SetLocalRotation(kIdentity);
    object->transform->SetLocalPosition(Vector3(0));
}

void Util::ClearChildImmediate(Ref<SceneObject> object) {
    while (object->ChildCount() > 0) DestroyNow(object->Child(object->ChildCount() - 1));
}

void Util::SetLayer(Ref<SceneObject> object, int layer, bool includeChild) {
    object->layer = layer;
    if (includeChild)
        for (SceneObject* child : object->Children()) SetLayer(child, layer, true);
}

void Util::SetTag(Ref<SceneObject> object, std::string_view tag, bool includeChild) {
    object->tag = tag;
    if (includeChild)
        for (Ref<Transform> transform : object->AllBelow<Transform>()) transform->object->tag = tag;
}

// ---- Masks of the layers that a ray can hit ----

uint32_t Util::HitLayer() {
    return Layers::Mask({"NPC", "Shield", "RagDoll", "Default", "Ground", "Building", "Water"});
}
uint32_t Util::HuntHitLayer() {
    return Layers::Mask({"NPC", "Default", "Ground", "Building", "Water"});
}

} // namespace game
