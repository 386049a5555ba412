// A cone-shaped collider in front of its object. It is built when the object is created.
#pragma once

#include <memory>

#include "engine/render/models/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class ConeCollider : public Component {
  public:
    float m_angle = 45; // degrees between its axis and its side
    float m_distance = 1;
    bool m_isTrigger = false;
    bool m_isFixScale = true; // keeps its size, however its parents are scaled
    void OnCreated() override;
    const std::shared_ptr<Mesh>& mesh() const { return m_mesh; }

    // Creates a ball, to mark a place.
    static Ref<SceneObject> DebugObject(Vector3 pos, float scale, const std::string& name);

    REFLECT(ConeCollider, Component, m_angle, m_distance, m_isTrigger, m_isFixScale)

  private:
    std::shared_ptr<Mesh> m_mesh; // the cone
};

} // namespace game
