// Draws a mesh that follows joints: animals, hands.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class SkinnedMeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    std::vector<Ref<Transform>> joints; // in the order of the mesh's bind poses

    // The triangles as they stand now, below this object's own placement, with the indices of `mesh`.
    // `normals` may be null. Quick enough to be called each frame.
    void Bake(std::vector<Vector3>& positions, std::vector<Vector3>* normals = nullptr) const;

    Bounds WorldBounds() const override; // follows the joints
    // Of each joint: from the mesh's space to the world, as of now.
    const std::vector<Matrix4>& Pose() const;

    void Draw(DrawList& list) override;
    bool Moves() const override { return true; }

    REFLECT(SkinnedMeshRenderer, Renderer, mesh, joints)

  private:
    struct JointReach { // how far a joint's vertices lie around it, in its own space
        Vector3 centre{0};
        float radius = -1;
    };
    void MeasureReach() const;
    mutable std::vector<Matrix4> pose_;
    mutable std::vector<JointReach> reach_;
    mutable const Mesh* reachOf_ = nullptr;
};

} // namespace engine
