// Where something thrown from here would fly: a line that ends at what it hits first.
#pragma once

#include <vector>

#include "engine/physics/Physics.h"
#include "game/core/Common.h"

namespace game {

class SightLine : public Component {
  public:
    uint32_t excludeLayers = 0; // that it flies through
    float strength = 0;         // metres a second, whither the hunter looks
    int32_t maxVertexcount = 100;
    float vertexDelta = 0.04f; // seconds from point to point

    bool displayActive = false;
    void OnActive(bool isactive); // shown or hidden with its object; hidden, it loses its strength
    void ToggleDisplay(bool active) { displayActive = active; }

    // ---- Of the last frame ----
    Vector3 velocity{0};
    std::vector<Vector3> vertexList;
    bool groundDetected = false;
    engine::RayHit hitInfo;

    void OnLateUpdate() override;

    REFLECT(SightLine, Component, excludeLayers, strength, maxVertexcount, vertexDelta, displayActive)
};

} // namespace game
