// Water or ice that lies still: what moves by it is seen in it upside down. It stands on what the model has below the
// half-clear surface, which is the land upside down, and is there as long as that is.
#pragma once

#include <optional>

#include "engine/render/MeshRenderer.h"

namespace engine {

class DrawList;

class StillWater : public Component {
  public:
    Ref<MeshRenderer> water; // its surface, of one height everywhere

    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(StillWater, Component, water)

    // ---- Called by the painter ----
    bool IsSeen(const Sight& sight) const;
    // What was added from `first` on stands in the water, if its renderer does, and ends at the surface.
    void Immerse(DrawList& list, size_t first, const Bounds& bounds) const;
    // Adds the renderer upside down, if a look through the surface meets it there.
    void Mirror(DrawList& list, Renderer& renderer, const Bounds& bounds) const;

  private:
    float Level() const { return water->WorldBounds().max.y; }
};

// How high a surface without overhangs lies above or below that place; none beside it.
std::optional<float> HeightAt(const MeshRenderer& surface, Vector3 place);

} // namespace engine
