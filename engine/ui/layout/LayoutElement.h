// The sizes that a node asks for when a layout group places it.
#pragma once

#include <bit>
#include <cstdint>

#include "engine/scene/Component.h"

namespace engine {

// Lengths along one axis; negative = not specified. `flexible` is the node's share of spare room.
struct LayoutSizes {
    float minimum = -1, preferred = -1, flexible = -1;
};

// A hash of values, to notice whether any of them has changed.
class ChangeHash {
  public:
    void Add(uint64_t value) { hash_ = (hash_ ^ value) * 0x9E3779B97F4A7C15u, hash_ ^= hash_ >> 29; }
    void Add(float value) { Add(uint64_t{std::bit_cast<uint32_t>(value)}); }
    void Add(Vector2 value) { Add(value.x), Add(value.y); }
    void Add(Vector4 value) { Add(Vector2(value)), Add(value.z), Add(value.w); }
    void Add(ChangeHash other) { Add(other.hash_); }
    bool operator==(const ChangeHash&) const = default;

  private:
    uint64_t hash_ = 1;
};

// Implemented by texts, images and groups. Axis 0 is the width, 1 the height; the width is final before the
// height is asked for.
class LayoutSource {
  public:
    virtual ~LayoutSource() = default;
    virtual LayoutSizes Sizes(int axis) = 0;
};

// Sets a node's sizes explicitly. They take precedence over those of its other components.
class LayoutElement final : public Component {
  public:
    bool ignored = false; // the group above doesn't place this node
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;

    void AddTo(ChangeHash& hash) const;

    REFLECT(LayoutElement, Component, ignored, minWidth, minHeight, preferredWidth, preferredHeight,
            flexibleWidth, flexibleHeight)
};

} // namespace engine
