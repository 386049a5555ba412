// Shows the path of a throw from here: a line that ends at the first thing it hits.
#pragma once

#include <vector>

#include "engine/physics/Physics.h"
#include "game/core/Common.h"

namespace game {

class SightLine : public Component {
  public:
    uint32_t excludeLayers = 0; // layers that the throw passes through
    float strength = 0;         // metres per second, in the hunter's direction of view
    int32_t maxVertexcount = 100;
    float vertexDelta = 0.04f; // seconds from point to point

    bool displayActive = false;
    void OnActive(bool isActive); // shows or hides its object; hiding also resets `strength`
    void ToggleDisplay(bool isActive) { displayActive = isActive; }

    // ---- Results of the last frame ----
    Vector3 velocity{0};
    std::vector<Vector3> vertexList;
    bool groundDetected = false;
    RayHit hitInfo;

    void OnLateUpdate() override;

    REFLECT(SightLine, Component, excludeLayers, strength, maxVertexcount, vertexDelta, displayActive)
};

} // namespace game
