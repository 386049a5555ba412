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
    // Returns the next box that isn't inside box `i`. A triangle's own box has the escape index -1.
    int Next(int i) const { return i + std::max(m_contiguousNodes[i].m_escapeIndex, 1); }

    void Refit(const Vector3* positions, const uint32_t* triangles) {
        for (int i = m_curNodeIndex - 1; i >= 0; --i) {
            btOptimizedBvhNode& node = m_contiguousNodes[i];
            if (node.m_escapeIndex == -1) {
                const uint32_t* corners = triangles + 3 * node.m_triangleIndex;
                Vector3 a = positions[corners[0]], b = positions[corners[1]], c = positions[corners[2]];
                Vector3 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
                node.m_aabbMinOrg.setValue(low.x, low.y, low.z);
                node.m_aabbMaxOrg.setValue(high.x, high.y, high.z);
            } else {
                const btOptimizedBvhNode &left = m_contiguousNodes[i + 1],
                                         &right = m_contiguousNodes[Next(i + 1)];
                node.m_aabbMinOrg = left.m_aabbMinOrg;
                node.m_aabbMaxOrg = left.m_aabbMaxOrg;
                node.m_aabbMinOrg.setMin(right.m_aabbMinOrg);
                node.m_aabbMaxOrg.setMax(right.m_aabbMaxOrg);
            }
        }
    }

    // Calls `meet` for each triangle whose box the ray enters before `end`, which is a fraction of `ray`.
    // `meet` may reduce `end`.
    template <class F>
    void Walk(Vector3 from, Vector3 ray, const float& end, F&& meet) const {
        btVector3 start(from.x, from.y, from.z);
        btVector3 by(Inverse(ray.x), Inverse(ray.y), Inverse(ray.z));
        for (int i = 0; i < m_curNodeIndex;) {
            const btOptimizedBvhNode& node = m_contiguousNodes[i];
            btVector3 one = (node.m_aabbMinOrg - start) * by, other = (node.m_aabbMaxOrg - start) * by,
                      in = one;
            in.setMin(other);
            other.setMax(one);
            float enter = std::max({in.x(), in.y(), in.z(), 0.0f});
            float leave = std::min({other.x(), other.y(), other.z(), end});
            bool met = enter <= leave + 1e-6f; // the boxes of some triangles are flat
            if (met && node.m_escapeIndex == -1) meet(node.m_triangleIndex);
            i = met ? i + 1 : Next(i);
        }
    }
    static float Inverse(float value) { return 1 / (std::abs(value) > 1e-20f ? value : 1e-20f); }
};
} // namespace

struct MeshTree::Parts {
    std::unique_ptr<btTriangleIndexVertexArray> mesh;
    std::unique_ptr<Tree> tree;
};

MeshTree::MeshTree(std::shared_ptr<const Mesh> source)
    : source_(std::move(source)), parts_(std::make_unique<Parts>()) {
    Update();
}
MeshTree::~MeshTree() = default;

std::shared_ptr<MeshTree> MeshTree::Of(const std::shared_ptr<Mesh>& mesh) {
    // A tree keeps its mesh alive, so the address can't belong to another mesh.
    static std::unordered_map<const Mesh*, std::weak_ptr<MeshTree>> trees;
    if (auto tree = trees[mesh.get()].lock()) return tree;
    std::erase_if(trees, [](const auto& entry) { return entry.second.expired(); });
    auto tree = std::make_shared<MeshTree>(mesh);
    trees[mesh.get()] = tree;
    return tree;
}

void MeshTree::Update() {
    const Mesh& mesh = *source_;
    version_ = mesh.version;
    bool sameTriangles = triangles_ == mesh.indices && positions_.size() == mesh.positions.size();
    positions_ = mesh.positions;
    min_ = max_ = positions_.empty() ? Vector3(0) : positions_[0];
    for (Vector3 position : positions_) {
        min_ = glm::min(min_, position);
        max_ = glm::max(max_, position);
    }
    // `build` ignores these bounds, because the boxes aren't compressed.
    btVector3 low = Bt(min_ - Vector3(0.01f)), high = Bt(max_ + Vector3(0.01f));
    if (sameTriangles && parts_->tree) {
        parts_->tree->Refit(positions_.data(), triangles_.data());
        return;
    }
    triangles_ = mesh.indices;
    triangles_.resize(triangles_.size() / 3 * 3);
    if (std::ranges::any_of(triangles_, [this](uint32_t index) { return index >= positions_.size(); }))
        triangles_.clear(); // damaged: can't be hit
    parts_->tree = nullptr;
    if (triangles_.empty()) return;
    parts_->mesh = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(triangles_.size() / 3), reinterpret_cast<int*>(triangles_.data()),
        static_cast<int>(3 * sizeof(uint32_t)), static_cast<int>(positions_.size()), &positions_[0].x,
        static_cast<int>(sizeof(Vector3)));
    parts_->tree = std::make_unique<Tree>();
    parts_->tree->build(parts_->mesh.get(), false, low, high);
}

namespace {
// Returns whether a ray hits a triangle, and at which fraction of it. The normal points out of the mesh.
bool IntersectTriangle(const Vector3* positions, const uint32_t* corners, Vector3 from, Vector3 ray,
                       float& fraction, Vector3& normal) {
    Vector3 a = positions[corners[0]], ab = positions[corners[1]] - a, ac = positions[corners[2]] - a;
    normal = glm::cross(ab, ac);
    float across = -glm::dot(ray, normal);
    if (across == 0) return false;
    Vector3 toFrom = from - a, side = glm::cross(toFrom, ray);
    fraction = glm::dot(toFrom, normal) / across;
    float u = glm::dot(ac, side) / across, v = -glm::dot(ab, side) / across;
    constexpr float edge = -1e-5f; // tolerance, so that no ray slips through between two triangles
    return u >= edge && v >= edge && u + v <= 1 - edge && fraction >= 0 && fraction <= 1;
}
} // namespace

// Calculates which section of a ray is inside a box. Returns false if the ray misses it.
static bool ClipToBox(Vector3 from, Vector3 ray, Vector3 min, Vector3 max, float& enter, float& leave) {
    enter = 0, leave = 1;
    for (int axis = 0; axis < 3; ++axis) {
        if (ray[axis] == 0) {
            if (from[axis] < min[axis] || from[axis] > max[axis]) return false;
            continue;
        }
        float one = (min[axis] - from[axis]) / ray[axis], other = (max[axis] - from[axis]) / ray[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    return enter <= leave;
}

bool MeshTree::Ray(Vector3 origin, Vector3 to, Hit& hit) const {
    if (triangles_.empty()) return false;
    // Starts the ray close to the mesh. From far away, rounding could let it slip through between two small
    // triangles.
    float enter, leave;
    Vector3 whole = to - origin, margin = (max_ - min_) * 0.01f + Vector3(0.001f);
    if (!ClipToBox(origin, whole, min_ - margin, max_ + margin, enter, leave)) return false;
    Vector3 from = origin + whole * enter, ray = whole * (leave - enter);

    hit.fraction = 2;
    float fraction;
    Vector3 normal;
    parts_->tree->Walk(from, ray, hit.fraction, [&](int triangle) {
        if (IntersectTriangle(positions_.data(), &triangles_[static_cast<size_t>(triangle) * 3], from, ray,
                              fraction, normal) &&
            fraction < hit.fraction)
            hit = {fraction, normal};
    });
    if (hit.fraction > 1) return false;
    hit.fraction = enter + hit.fraction * (leave - enter);
    if (glm::dot(hit.normal, ray) > 0) hit.normal = -hit.normal;
    return enter > 0 || !Contains(from, ray);
}

// Returns whether the point is inside a closed mesh. A ray from an inner point leaves the mesh once more than
// it enters it, both forwards and backwards. That can't happen with an open surface, such as a wing or the
// ground.
bool MeshTree::Contains(Vector3 point, Vector3 direction) const {
    Vector3 reach = glm::normalize(direction) * glm::length(max_ - min_);
    Vector3 start = point - reach, ray = reach * 2.0f, normal;
    int ahead = 0, behind = 0;
    float fraction;
    parts_->tree->Walk(start, ray, 1, [&](int triangle) {
        if (!IntersectTriangle(positions_.data(), &triangles_[static_cast<size_t>(triangle) * 3], start, ray,
                               fraction, normal))
            return;
        bool leaves = glm::dot(normal, ray) > 0;
        if (fraction > 0.5f)
            ahead += leaves ? 1 : -1;
        else
            behind += leaves ? -1 : 1;
    });
    return ahead > 0 && behind > 0;
}

std::shared_ptr<btCollisionShape> MeshTree::Shape() const {
    if (triangles_.empty()) return nullptr;
    parts_->mesh->setPremadeAabb(Bt(min_), Bt(max_));
    auto shape = std::make_shared<btBvhTriangleMeshShape>(parts_->mesh.get(), true, false);
    shape->setOptimizedBvh(parts_->tree.get());
    return shape;
}

} // namespace engine
