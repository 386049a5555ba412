// The view of a camera or, for shadows, of the sun. Tells what is visible in it.
#pragma once

#include "engine/base/Math.h"

namespace engine {

struct Bounds {
    Vector3 min{0}, max{0};
    Vector3 Centre() const { return (min + max) * 0.5f; }
    Vector3 Size() const { return max - min; }
    void Add(Vector3 point);
    void Add(const Bounds& other);
    Bounds Under(const Matrix4& placement) const; // moves the box; returns the axis-aligned box around it
};

struct Sight {
    Matrix4 toClip{1};
    Vector3 eye{0}, right{1, 0, 0}, up{0, 1, 0};
    uint32_t layerMask = ~0u;
    bool ofSun = false;
    bool magnified = false; // through a scope
    bool glows = false;     // the glow around the sun or the moon is in view
    float minRadius = 0;    // radius of the smallest visible thing, per metre of distance
    float rangeFactor = 1;  // factor for the distances at which things appear and disappear

    void SetClip(const Matrix4& worldToClip);
    bool Sees(const Bounds& bounds) const;
    bool Sees(Vector3 centre, float radius) const;

  private:
    Vector4 clipPlanes_[6];
};

} // namespace engine
