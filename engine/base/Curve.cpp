#include "engine/base/Curve.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

namespace engine {

namespace {
// Sets slopes that make the curve smooth without overshooting the keys' values.
void Smooth(std::vector<Curve::Key>& keys) {
    auto rise = [&](size_t i) {
        float width = keys[i + 1].time - keys[i].time;
        return width > 0 ? (keys[i + 1].value - keys[i].value) / width : 0;
    };
    for (size_t i = 0; i < keys.size(); ++i) {
        float slope = 0;
        if (keys.size() > 1) {
            if (i == 0)
                slope = rise(0);
            else if (i + 1 == keys.size())
                slope = rise(i - 1);
            else if (float before = rise(i - 1), behind = rise(i); before * behind > 0)
                slope = 2 * before * behind / (before + behind);
        }
        keys[i].slopeIn = keys[i].slopeOut = slope;
    }
}
} // namespace

Curve::Curve(std::initializer_list<Vector2> points) : Curve(std::vector<Vector2>(points)) {}

Curve::Curve(const std::vector<Vector2>& points) {
    for (Vector2 point : points) Add({point.x, point.y});
    Smooth(keys_);
}

Curve::Curve(const std::vector<Key>& keys) {
    for (const Key& key : keys) Add(key);
}

void Curve::Add(const Key& key) {
    auto behind = keys_.end(); // two keys with the same time make a jump and keep their order
    while (behind != keys_.begin() && (behind - 1)->time > key.time) --behind;
    keys_.insert(behind, key);
}

float Curve::At(float time) const {
    if (keys_.empty()) return 0;
    auto behind = std::upper_bound(keys_.begin(), keys_.end(), time,
                                   [](float moment, const Key& key) { return moment < key.time; });
    if (behind == keys_.begin()) return behind->value;
    const Key& from = *(behind - 1);
    if (behind == keys_.end()) return from.value;
    float width = behind->time - from.time, t = (time - from.time) / width;
    float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * width * from.slopeOut +
           (3 * t2 - 2 * t3) * behind->value + (t3 - t2) * width * behind->slopeIn;
}

bool Curve::Parse(std::string_view text, Curve& curve) {
    std::vector<Key> keys;
    bool sloped = false;
    while (text.find_first_not_of(" \t\n,") != std::string_view::npos) {
        std::string_view part = text.substr(0, text.find(','));
        text.remove_prefix(std::min(part.size() + 1, text.size()));
        float numbers[4];
        int count = 0;
        while (true) {
            part.remove_prefix(std::min(part.find_first_not_of(" \t\n"), part.size()));
            if (part.empty()) break;
            if (count == 4) return false;
            auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), numbers[count]);
            if (error != std::errc() || !std::isfinite(numbers[count])) return false;
            part.remove_prefix(static_cast<size_t>(end - part.data()));
            ++count;
        }
        if (count != 2 && count != 4) return false;
        if (!keys.empty() && sloped != (count == 4)) return false;
        sloped = count == 4;
        keys.push_back({numbers[0], numbers[1], sloped ? numbers[2] : 0, sloped ? numbers[3] : 0});
    }
    curve = Curve(keys);
    if (!sloped) Smooth(curve.keys_);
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
    static const TextAccess access{
        [](void* field, std::string_view text) { return Curve::Parse(text, *static_cast<Curve*>(field)); },
        [](const void* field) { return static_cast<const Curve*>(field)->Text(); },
    };
    Type type = BasicType<Curve>(Type::Kind::Written, "curve");
    type.text = &access;
    return type;
}

} // namespace engine
