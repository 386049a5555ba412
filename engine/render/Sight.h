// What can be seen from one place: of a camera or of the sun.
#pragma once

#include "engine/base/Math.h"

namespace engine {

struct Bounds {
    Vector3 min{0}, max{0};
    Vector3 Centre() const { return (min + max) * 0.5f; }
    Vector3 Size() const { return max - min; }
    void Add(Vector3 point);
    void Add(const Bounds& other);
    Bounds Under(const Matrix4& placement) const; // the upright box around the moved one
};

struct Sight {
    Matrix4 toClip{1};
    Vector3 eye{0}, right{1, 0, 0}, up{0, 1, 0};
    uint32_t layerMask = ~0u;
    bool ofSun = false;
    bool magnified = false; // through a scope
    bool glows = false;     // the air around sun or moon is in sight
    float smallest = 0;     // radius at a distance of one metre below which nothing is seen
    float reach = 1;        // share of their own distance at which small things disappear

    void SetClip(const Matrix4& worldToClip);
    bool Sees(const Bounds& bounds) const;
    bool Sees(Vector3 centre, float radius) const;

  private:
    Vector4 planes_[6];
};

} // namespace engine
