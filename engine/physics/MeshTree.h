// The triangles of a mesh, sorted so that a ray finds those on its way.
//
// A mesh whose vertices move keeps its order: only the boxes around its triangles are drawn anew, which is
// what makes an animal in mid-run cheap to hit.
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

    // The tree of a mesh, shared by all that ask for it.
    static std::shared_ptr<MeshTree> Of(const std::shared_ptr<Mesh>& mesh);

    const std::shared_ptr<const Mesh>& Source() const { return source_; }
    bool Outdated() const { return version_ != source_->version; }
    void Update();
    bool Empty() const { return triangles_.empty(); }
    Vector3 Min() const { return min_; }
    Vector3 Max() const { return max_; }

    struct Hit {
        float part = 1;    // of the way from `from` to `to`
        Vector3 normal{0}; // towards `from`, of any length
    };
    // The first triangle on the way, seen from either side. Nothing when `from` lies inside the mesh.
    bool Ray(Vector3 from, Vector3 to, Hit& hit) const;

    // For bodies that touch it; good until the next `Update`.
    std::shared_ptr<btCollisionShape> Shape() const;

  private:
    struct Parts;
    bool Contains(Vector3 point, Vector3 direction) const;

    std::vector<Vector3> positions_;
    std::vector<uint32_t> triangles_;
    Vector3 min_{0}, max_{0};
    std::shared_ptr<const Mesh> source_;
    uint32_t version_ = 0;
    std::unique_ptr<Parts> parts_;
};

} // namespace engine
