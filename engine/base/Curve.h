// A curve through keys, which is edited in the content: how strong a shake is over time, or how far the
// camera zooms at each distance.
//
// As text, keys are separated by commas: "0 0, 0.3 1, 1 0" (time value), or "0 0 0 2, 1 1 0 0" with the
// slopes before and after each key. Without slopes, the curve is smooth and never overshoots the keys'
// values.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/reflect/Type.h"

namespace engine {

class Curve {
  public:
    struct Key {
        float time = 0, value = 0;
        float slopeIn = 0, slopeOut = 0;
    };

    Curve() = default;                            // 0 everywhere
    Curve(std::initializer_list<Vector2> points); // (time, value), smooth
    explicit Curve(const std::vector<Vector2>& points);
    explicit Curve(const std::vector<Key>& keys);

    // Outside the keys, returns the value of the first or last one.
    float At(float time) const;
    float Length() const { return keys_.empty() ? 0 : keys_.back().time; }
    bool Empty() const { return keys_.empty(); }
    const std::vector<Key>& Keys() const { return keys_; }

    // Returns false and keeps `curve` if the text is invalid.
    static bool Parse(std::string_view text, Curve& curve);
    std::string Text() const;

  private:
    void AddKey(const Key& key);
    std::vector<Key> keys_;
};

template <>
struct TypeMaker<Curve> {
    static Type Make();
};

} // namespace engine
