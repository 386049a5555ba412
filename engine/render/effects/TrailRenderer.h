// A trail behind something that moves; it fades after some seconds.
#pragma once

#include <deque>

#include "engine/render/Renderer.h"
#include "engine/render/effects/Ribbon.h"

namespace engine {

class TrailRenderer : public Renderer {
  public:
    TrailRenderer() { throwsShadow = false; }

    float seconds = 1;       // how long each point of the trail lasts, in scaled time
    float step = 0.1f;       // metres between two points
    float startWidth = 0.1f; // at the object
    float endWidth = 0;
    Color startColor, endColor{1, 1, 1, 0};
    bool emits = true;

    void Clear() { points_.clear(); } // call it before moving the object to another place

    void OnLateUpdate() override;
    void OnDisabled() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(TrailRenderer, Renderer, seconds, step, startWidth, endWidth, startColor, endColor, emits, Clear)

  private:
    struct Point {
        Vector3 position;
        double creationTime;
    };
    std::deque<Point> points_; // the newest first
    Ribbon ribbon_;
};

} // namespace engine
