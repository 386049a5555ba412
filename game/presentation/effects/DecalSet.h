// Decals on an animal's skin, such as the blood of a hit. They move with the skin. If there are too many,
// the oldest is removed.
#pragma once

#include <deque>

#include "engine/render/Material.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "game/core/Common.h"

namespace game {

class DecalSet : public Component {
  public:
    int32_t m_MaxDecals = 10;

    // Projects a decal onto the skin at `point`, in the direction in which `origin` looks. It starts
    // `offset` metres in front of `point` and is `depth` metres deep. `size` is half its width in metres,
    // `rotation` turns the picture in degrees. `normalFactor` leaves out skin that faces away from `origin`:
    // -1 keeps all, 1 almost nothing.
    void AddDecal(const Transform& origin, Vector3 point, const std::shared_ptr<Material>& decalMaterial,
                  float size, float rotation, float normalFactor = -1, float offset = 0.1f, float depth = 1);

    REFLECT(DecalSet, Component, m_MaxDecals)

  private:
    std::deque<Ref<SkinnedMeshRenderer>> m_DecalList; // oldest first
};

} // namespace game
