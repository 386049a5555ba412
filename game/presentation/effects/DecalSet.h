// Marks on an animal's skin that move with it: the blood of each hit. The oldest one goes when there are too
// many.
#pragma once

#include <deque>

#include "engine/render/Material.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "game/core/Common.h"

namespace game {

class DecalSet : public engine::Component {
  public:
    int32_t m_MaxDecals = 10;

    // Thrown at `point` along the way in which `origin` looks, from `offset` before it to `depth` behind.
    // `size` is half its width, `rotation` turns the picture, `normalFactor` leaves out what doesn't face
    // `origin`: from -1, all of it, to 1.
    void AddDecal(const Transform& origin, Vector3 point, const std::shared_ptr<Material>& decalMaterial,
                  float size, float rotation, float normalFactor = -1, float offset = 0.1f, float depth = 1);

    REFLECT(DecalSet, Component, m_MaxDecals)

  private:
    std::deque<Ref<SkinnedMeshRenderer>> m_DecalList; // the oldest first
};

} // namespace game
