#include "engine/physics/MeshTree.h"

#include <algorithm>
#include <unordered_map>

#include <btBulletCollisionCommon.h>

#include "engine/physics/Bullet.h"

namespace engine {

namespace {
// The physics library sorts the triangles into a tree of bounding boxes. The boxes are stored in one array:
// each comes before the boxes inside it and knows their number. So one loop can search the tree, and another
// can update the boxes.
struct Tree : btOptimizedBvh {
    // Returns the next box that isn't inside this one. A triangle's own box has the escape index -1.
    int NextBoxOutside(int boxIndex) const {
        return boxIndex + std::max(m_contiguousNodes[boxIndex].m_escapeIndex, 1);
    }

    void RefitBoxes(const Vector3* positions, const uint32_t* indices) {
        for (int i = m_curNodeIndex - 1; i >= 0; --i) {
            btOptimizedBvhNode& node = m_contiguousNodes[i];
            if (node.m_escapeIndex == -1) {
                const uint32_t* cornerIndices = indices + 3 * node.m_triangleIndex;
                Vector3 a = positions[cornerIndices[0]], b = positions[cornerIndices[1]],
                        c = positions[cornerIndices[2]];
                Vector3 boxMin = glm::min(a, glm::min(b, c)), boxMax = glm::max(a, glm::max(b, c));
                node.m_aabbMinOrg.setValue(boxMin.x, boxMin.y, boxMin.z);
                node.m_aabbMaxOrg.setValue(boxMax.x, boxMax.y, boxMax.z);
            } else {
                const btOptimizedBvhNode &leftChild = m_contiguousNodes[i + 1],
                                         &rightChild = m_contiguousNodes[NextBoxOutside(i + 1)];
                node.m_aabbMinOrg = leftChild.m_aabbMinOrg;
                node.m_aabbMaxOrg = leftChild.m_aabbMaxOrg;
                node.m_aabbMinOrg.setMin(rightChild.m_aabbMinOrg);
                node.m_aabbMaxOrg.setMax(rightChild.m_aabbMaxOrg);
            }
        }
    }

    // Calls `onTriangle` for each triangle whose box the ray enters before `maxFraction`, which `onTriangle`
    // may reduce.
    template <class F>
    void VisitTriangles(Vector3 from, Vector3 ray, const float& maxFraction, F&& onTriangle) const {
        btVector3 rayStart(from.x, from.y, from.z);
        btVector3 inverseRay(Inverse(ray.x), Inverse(ray.y), Inverse(ray.z));
        for (int i = 0; i < m_curNodeIndex;) {
            const btOptimizedBvhNode& node = m_contiguousNodes[i];
            btVector3 minSideFractions = (node.m_aabbMinOrg - rayStart) * inverseRay,
                      exitFractions = (node.m_aabbMaxOrg - rayStart) * inverseRay,
                      entryFractions = minSideFractions;
            entryFractions.setMin(exitFractions);
            exitFractions.setMax(minSideFractions);
            float enterFraction =
                std::max({entryFractions.x(), entryFractions.y(), entryFractions.z(), 0.0f});
            float leaveFraction =
                std::min({exitFractions.x(), exitFractions.y(), exitFractions.z(), maxFraction});
            bool isHit = enterFraction <= leaveFraction + 1e-6f; // the boxes of some triangles are flat
            if (isHit && node.m_escapeIndex == -1) onTriangle(node.m_triangleIndex);
            i = isHit ? i + 1 : NextBoxOutside(i);
        }
    }
    static float Inverse(float value) { return 1 / (std::abs(value) > 1e-20f ? value : 1e-20f); }
};
} // namespace

struct MeshTree::PhysicsData {
    std::unique_ptr<btTriangleIndexVertexArray> mesh;
    std::unique_ptr<Tree> tree;
};

MeshTree::MeshTree(std::shared_ptr<const Mesh> source)
    : sourceMesh_(std::move(source)), physicsData_(std::make_unique<PhysicsData>()) {
    Update();
}
MeshTree::~MeshTree() = default;

std::shared_ptr<MeshTree> MeshTree::Of(const std::shared_ptr<Mesh>& mesh) {
    // A tree keeps its mesh alive, so the address can't belong to another mesh.
    static std::unordered_map<const Mesh*, std::weak_ptr<MeshTree>> treesByMesh;
    if (auto tree = treesByMesh[mesh.get()].lock()) return tree;
    std::erase_if(treesByMesh, [](const auto& meshAndTree) { return meshAndTree.second.expired(); });
    auto tree = std::make_shared<MeshTree>(mesh);
    treesByMesh[mesh.get()] = tree;
    return tree;
}

void MeshTree::Update() {
    const Mesh& mesh = *sourceMesh_;
    meshVersion_ = mesh.version;
    bool hasSameTriangles = indices_ == mesh.indices && positions_.size() == mesh.positions.size();
    positions_ = mesh.positions;
    boundsMin_ = boundsMax_ = positions_.empty() ? Vector3(0) : positions_[0];
    for (Vector3 position : positions_) {
        boundsMin_ = glm::min(boundsMin_, position);
        boundsMax_ = glm::max(boundsMax_, position);
    }
    // `build` ignores these bounds, because the boxes aren't compressed.
    btVector3 treeMin = Bt(boundsMin_ - Vector3(0.01f)), treeMax = Bt(boundsMax_ + Vector3(0.01f));
    if (hasSameTriangles && physicsData_->tree) {
        physicsData_->tree->RefitBoxes(positions_.data(), indices_.data());
        return;
    }
    indices_ = mesh.indices;
    indices_.resize(indices_.size() / 3 * 3);
    if (std::ranges::any_of(indices_, [this](uint32_t index) { return index >= positions_.size(); }))
        indices_.clear(); // damaged: can't be hit
    physicsData_->tree = nullptr;
    if (indices_.empty()) return;
    physicsData_->mesh = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(indices_.size() / 3), reinterpret_cast<int*>(indices_.data()),
        static_cast<int>(3 * sizeof(uint32_t)), static_cast<int>(positions_.size()), &positions_[0].x,
        static_cast<int>(sizeof(Vector3)));
    physicsData_->tree = std::make_unique<Tree>();
    physicsData_->tree->build(physicsData_->mesh.get(), false, treeMin, treeMax);
}

namespace {
// Returns whether a ray hits a triangle, and at which fraction of it. The normal points out of the mesh.
bool IntersectTriangle(const Vector3* positions, const uint32_t* cornerIndices, Vector3 from, Vector3 ray,
                       float& fraction, Vector3& normal) {
    Vector3 a = positions[cornerIndices[0]], ab = positions[cornerIndices[1]] - a,
            ac = positions[cornerIndices[2]] - a;
    normal = glm::cross(ab, ac);
    float determinant = -glm::dot(ray, normal);
    if (determinant == 0) return false;
    Vector3 cornerToFrom = from - a, crossProduct = glm::cross(cornerToFrom, ray);
    fraction = glm::dot(cornerToFrom, normal) / determinant;
    float u = glm::dot(ac, crossProduct) / determinant, v = -glm::dot(ab, crossProduct) / determinant;
    constexpr float kEdgeTolerance = -1e-5f; // tolerance, so that no ray slips through between two triangles
    return u >= kEdgeTolerance && v >= kEdgeTolerance && u + v <= 1 - kEdgeTolerance && fraction >= 0 &&
           fraction <= 1;
}
} // namespace

// Calculates which section of a ray is inside a box. Returns false if the ray misses it.
static bool ClipToBox(Vector3 from, Vector3 ray, Vector3 min, Vector3 max, float& enterFraction,
                      float& leaveFraction) {
    enterFraction = 0, leaveFraction = 1;
    for (int axis = 0; axis < 3; ++axis) {
        if (ray[axis] == 0) {
            if (from[axis] < min[axis] || from[axis] > max[axis]) return false;
            continue;
        }
        float minSideFraction = (min[axis] - from[axis]) / ray[axis],
              maxSideFraction = (max[axis] - from[axis]) / ray[axis];
        enterFraction = std::max(enterFraction, std::min(minSideFraction, maxSideFraction));
        leaveFraction = std::min(leaveFraction, std::max(minSideFraction, maxSideFraction));
    }
    return enterFraction <= leaveFraction;
}

bool MeshTree::Ray(Vector3 origin, Vector3 to, Hit& hit) const {
    if (indices_.empty()) return false;
    // Starts the ray close to the mesh. From far away, rounding could let it slip through between two small
    // triangles.
    float enterFraction, leaveFraction;
    Vector3 fullRay = to - origin, margin = (boundsMax_ - boundsMin_) * 0.01f + Vector3(0.001f);
    if (!ClipToBox(origin, fullRay, boundsMin_ - margin, boundsMax_ + margin, enterFraction, leaveFraction))
        return false;
    Vector3 from = origin + fullRay * enterFraction, ray = fullRay * (leaveFraction - enterFraction);

    hit.fraction = 2;
    float fraction;
    Vector3 normal;
    physicsData_->tree->VisitTriangles(from, ray, hit.fraction, [&](int triangleIndex) {
        if (IntersectTriangle(positions_.data(), &indices_[static_cast<size_t>(triangleIndex) * 3], from, ray,
                              fraction, normal) &&
            fraction < hit.fraction)
            hit = {fraction, normal};
    });
    if (hit.fraction > 1) return false;
    hit.fraction = enterFraction + hit.fraction * (leaveFraction - enterFraction);
    if (glm::dot(hit.normal, ray) > 0) hit.normal = -hit.normal;
    return enterFraction > 0 || !Contains(from, ray);
}

// Returns whether the point is inside a closed mesh. A ray from an inner point leaves the mesh once more than
// it enters it, both forwards and backwards. That can't happen with an open surface, such as a wing or the
// ground.
bool MeshTree::Contains(Vector3 point, Vector3 direction) const {
    Vector3 halfRay = glm::normalize(direction) * glm::length(boundsMax_ - boundsMin_);
    Vector3 start = point - halfRay, ray = halfRay * 2.0f, normal;
    int netExitsAhead = 0, netExitsBehind = 0;
    float fraction;
    physicsData_->tree->VisitTriangles(start, ray, 1, [&](int triangleIndex) {
        if (!IntersectTriangle(positions_.data(), &indices_[static_cast<size_t>(triangleIndex) * 3], start,
                               ray, fraction, normal))
            return;
        bool isLeaving = glm::dot(normal, ray) > 0;
        if (fraction > 0.5f)
            netExitsAhead += isLeaving ? 1 : -1;
        else
            netExitsBehind += isLeaving ? -1 : 1;
    });
    return netExitsAhead > 0 && netExitsBehind > 0;
}

std::shared_ptr<btCollisionShape> MeshTree::Shape() const {
    if (indices_.empty()) return nullptr;
    physicsData_->mesh->setPremadeAabb(Bt(boundsMin_), Bt(boundsMax_));
    auto shape = std::make_shared<btBvhTriangleMeshShape>(physicsData_->mesh.get(), true, false);
    shape->setOptimizedBvh(physicsData_->tree.get());
    return shape;
}

} // namespace engine
