#include "engine/base/Curve.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

namespace engine {

namespace {
// Sets slopes that make the curve smooth without overshooting the keys' values.
void SetSmoothSlopes(std::vector<Curve::Key>& keys) {
    auto slopeAfter = [&](size_t i) {
        float duration = keys[i + 1].time - keys[i].time;
        return duration > 0 ? (keys[i + 1].value - keys[i].value) / duration : 0;
    };
    for (size_t i = 0; i < keys.size(); ++i) {
        float slope = 0;
        if (keys.size() > 1) {
            if (i == 0)
                slope = slopeAfter(0);
            else if (i + 1 == keys.size())
                slope = slopeAfter(i - 1);
            else if (float previousSlope = slopeAfter(i - 1), nextSlope = slopeAfter(i);
                     previousSlope * nextSlope > 0)
                slope = 2 * previousSlope * nextSlope / (previousSlope + nextSlope);
        }
        keys[i].slopeIn = keys[i].slopeOut = slope;
    }
}
} // namespace

Curve::Curve(std::initializer_list<Vector2> points) : Curve(std::vector<Vector2>(points)) {}

Curve::Curve(const std::vector<Vector2>& points) {
    for (Vector2 point : points) AddKey({point.x, point.y});
    SetSmoothSlopes(keys_);
}

Curve::Curve(const std::vector<Key>& keys) {
    for (const Key& key : keys) AddKey(key);
}

void Curve::AddKey(const Key& key) {
    auto nextKey = keys_.end(); // two keys with the same time make a jump and keep their order
    while (nextKey != keys_.begin() && (nextKey - 1)->time > key.time) --nextKey;
    keys_.insert(nextKey, key);
}

float Curve::At(float time) const {
    if (keys_.empty()) return 0;
    auto nextKey = std::upper_bound(keys_.begin(), keys_.end(), time, [](float searchedTime, const Key& key) {
        return searchedTime < key.time;
    });
    if (nextKey == keys_.begin()) return nextKey->value;
    const Key& previousKey = *(nextKey - 1);
    if (nextKey == keys_.end()) return previousKey.value;
    float duration = nextKey->time - previousKey.time, t = (time - previousKey.time) / duration;
    float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * previousKey.value + (t3 - 2 * t2 + t) * duration * previousKey.slopeOut +
           (3 * t2 - 2 * t3) * nextKey->value + (t3 - t2) * duration * nextKey->slopeIn;
}

bool Curve::Parse(std::string_view text, Curve& curve) {
    std::vector<Key> keys;
    bool hasSlopes = false;
    while (text.find_first_not_of(" \t\n,") != std::string_view::npos) {
        std::string_view keyText = text.substr(0, text.find(','));
        text.remove_prefix(std::min(keyText.size() + 1, text.size()));
        float numbers[4];
        int numberCount = 0;
        while (true) {
            keyText.remove_prefix(std::min(keyText.find_first_not_of(" \t\n"), keyText.size()));
            if (keyText.empty()) break;
            if (numberCount == 4) return false;
            auto [numberEnd, error] =
                std::from_chars(keyText.data(), keyText.data() + keyText.size(), numbers[numberCount]);
            if (error != std::errc() || !std::isfinite(numbers[numberCount])) return false;
            keyText.remove_prefix(static_cast<size_t>(numberEnd - keyText.data()));
            ++numberCount;
        }
        if (numberCount != 2 && numberCount != 4) return false;
        if (!keys.empty() && hasSlopes != (numberCount == 4)) return false;
        hasSlopes = numberCount == 4;
        keys.push_back({numbers[0], numbers[1], hasSlopes ? numbers[2] : 0, hasSlopes ? numbers[3] : 0});
    }
    curve = Curve(keys);
    if (!hasSlopes) SetSmoothSlopes(curve.keys_);
    return true;
}

std::string Curve::Text() const {
    std::string text;
    for (const Key& key : keys_)
        text += fmt::format("{}{} {} {} {}", text.empty() ? "" : ", ", key.time, key.value, key.slopeIn,
                            key.slopeOut);
    return text;
}

Type TypeMaker<Curve>::Make() {
    static const TextAccess textAccess{
        [](void* field, std::string_view text) { return Curve::Parse(text, *static_cast<Curve*>(field)); },
        [](const void* field) { return static_cast<const Curve*>(field)->Text(); },
    };
    Type type = BasicType<Curve>(Type::Kind::Written, "curve");
    type.text = &textAccess;
    return type;
}

} // namespace engine
