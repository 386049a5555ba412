// Water or ice that lies still: what moves by it is seen upside down below its half-clear surface. It stands
// on that surface, which is of one height everywhere.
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
    // What was added from `first` on stands in the water, if its renderer does, and ends at the surface.
    void Immerse(DrawList& list, size_t first, const Bounds& bounds) const;
    // Adds the renderer upside down, if a look through the surface meets it there.
    void Mirror(DrawList& list, Renderer& renderer, const Bounds& bounds) const;

  private:
    float Level() const { return water_->WorldBounds().max.y; }
    Ref<MeshRenderer> water_;
};

// How high a surface without overhangs lies above or below that place; none beside it.
std::optional<float> HeightAt(const MeshRenderer& surface, Vector3 place);

} // namespace engine
