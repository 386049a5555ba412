// What lies in front of somebody: a cone from its object forwards, made when the object is.
#pragma once

#include <memory>

#include "engine/render/models/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class ConeCollider : public Component {
  public:
    float m_angle = 45; // from its middle, degrees
    float m_distance = 1;
    bool m_isTrigger = false;
    bool m_isFixScale = true; // as large as it says, however its parents are scaled
    void OnCreated() override;
    const std::shared_ptr<engine::Mesh>& mesh() const { return m_mesh; }

    static Ref<SceneObject> DebugObject(Vector3 pos, float scale, const std::string& name); // a ball

    REFLECT(ConeCollider, Component, m_angle, m_distance, m_isTrigger, m_isFixScale)

  private:
    std::shared_ptr<engine::Mesh> m_mesh;
};

} // namespace game
