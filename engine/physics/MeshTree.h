// The triangles of a mesh, sorted into a tree of bounding boxes for fast ray casts.
//
// If only the vertices move, the tree keeps its order and just updates the boxes. That makes it fast to hit a
// running animal.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/models/Mesh.h"

class btCollisionShape;

namespace engine {

class MeshTree {
  public:
    explicit MeshTree(std::shared_ptr<const Mesh> source);
    ~MeshTree();

    // Returns the tree of a mesh, which all its colliders share.
    static std::shared_ptr<MeshTree> Of(const std::shared_ptr<Mesh>& mesh);

    const std::shared_ptr<const Mesh>& Source() const { return sourceMesh_; }
    bool IsOutdated() const { return meshVersion_ != sourceMesh_->version; }
    void Update();
    bool Empty() const { return indices_.empty(); }
    Vector3 Min() const { return boundsMin_; }
    Vector3 Max() const { return boundsMax_; }

    struct Hit {
        float fraction = 1; // position between `from` (0) and `to` (1)
        Vector3 normal{0};  // points towards `from`; of any length
    };
    // Finds the first triangle that the ray hits, from either side. Returns false if there is none, or if
    // `from` is inside the mesh.
    bool Ray(Vector3 from, Vector3 to, Hit& hit) const;

    // Returns the shape for rigid bodies. Valid until the next `Update`.
    std::shared_ptr<btCollisionShape> Shape() const;

  private:
    struct PhysicsData;
    bool Contains(Vector3 point, Vector3 direction) const;

    std::vector<Vector3> positions_;
    std::vector<uint32_t> indices_;
    Vector3 boundsMin_{0}, boundsMax_{0};
    std::shared_ptr<const Mesh> sourceMesh_;
    uint32_t meshVersion_ = 0;
    std::unique_ptr<PhysicsData> physicsData_;
};

} // namespace engine
