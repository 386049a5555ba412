// Draws a skinned mesh, which follows joints: an animal, the player's hands.
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class SkinnedMeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    std::vector<Ref<Transform>> joints; // in the order of the mesh's bind poses

    // Computes the vertices in the current pose, relative to this object. They go with the indices of `mesh`.
    // `normals` may be null. Fast enough to be called in each frame.
    void Bake(std::vector<Vector3>& positions, std::vector<Vector3>* normals = nullptr) const;

    Bounds WorldBounds() const override; // follows the joints
    // Returns the current matrix of each joint: from the mesh's space to the world.
    const std::vector<Matrix4>& Pose() const;

    void Draw(DrawList& list) override;
    bool Moves() const override { return true; }

    REFLECT(SkinnedMeshRenderer, Renderer, mesh, joints)

  private:
    struct JointSphere { // a sphere around the vertices of a joint, in the joint's space
        Vector3 centre{0};
        float radius = -1; // -1 = the joint has no vertices
    };
    void MeasureJointSpheres() const;
    mutable std::vector<Matrix4> jointMatrices_;
    mutable std::vector<JointSphere> jointSpheres_;
    mutable const Mesh* measuredMesh_ = nullptr; // the mesh that `jointSpheres_` belong to
};

} // namespace engine
