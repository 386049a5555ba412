// Makes still water or ice reflect the animals near it: they are drawn upside down below its half-transparent
// surface. Add this component to the object of the surface, which must be level.
#pragma once

#include <optional>

#include "engine/render/models/MeshRenderer.h"

namespace engine {

class DrawList;

class StillWater : public Component {
  public:
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(StillWater, Component)

    // ---- Called by the painter ----
    bool IsSeen(const Sight& sight) const;
    // If a renderer with these bounds stands in the water, cuts its items off at the surface. `firstItem` is
    // the index of its first item; the others follow.
    void Immerse(DrawList& list, size_t firstItem, const Bounds& bounds) const;
    // Adds the renderer's reflection, if it is visible in the water.
    void Mirror(DrawList& list, Renderer& renderer, const Bounds& bounds) const;

  private:
    float WaterLevel() const { return water_->WorldBounds().max.y; }
    Ref<MeshRenderer> water_;
};

// Returns the height (y) of a surface at this place, or nothing if the place is beside the surface. The
// surface must not have overhangs.
std::optional<float> HeightAt(const MeshRenderer& surface, Vector3 point);

} // namespace engine
