#include "engine/physics/MeshTree.h"

#include <algorithm>
#include <unordered_map>

#include <btBulletCollisionCommon.h>

namespace engine {

struct MeshTree::Parts {
    std::unique_ptr<btTriangleIndexVertexArray> mesh;
    std::unique_ptr<btOptimizedBvh> tree;
};

static btVector3 Bt(Vector3 v) {
    return {v.x, v.y, v.z};
}

MeshTree::MeshTree(std::shared_ptr<const Mesh> source)
    : source_(std::move(source)), parts_(std::make_unique<Parts>()) {
    Update();
}
MeshTree::~MeshTree() = default;

std::shared_ptr<MeshTree> MeshTree::Of(const std::shared_ptr<Mesh>& mesh) {
    // Each tree holds its mesh, so an address here can't have passed to another one.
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
    // A margin keeps flat meshes from having no depth to sort by.
    btVector3 low = Bt(min_ - Vector3(0.01f)), high = Bt(max_ + Vector3(0.01f));
    if (sameTriangles && parts_->tree) {
        parts_->tree->refit(parts_->mesh.get(), low, high);
        return;
    }
    triangles_ = mesh.indices;
    triangles_.resize(triangles_.size() / 3 * 3);
    for (uint32_t index : triangles_)
        if (index >= positions_.size()) triangles_.clear(); // damaged: nothing to hit
    parts_->tree = nullptr;
    if (triangles_.empty()) return;
    parts_->mesh = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(triangles_.size() / 3), reinterpret_cast<int*>(triangles_.data()),
        static_cast<int>(3 * sizeof(uint32_t)), static_cast<int>(positions_.size()), &positions_[0].x,
        static_cast<int>(sizeof(Vector3)));
    parts_->tree = std::make_unique<btOptimizedBvh>();
    parts_->tree->build(parts_->mesh.get(), true, low, high);
}

namespace {
// Calls `meet(part of the way, normal)` for each triangle that the way from `from` to `to` crosses. The
// normal points out of the mesh.
template <class F>
struct Crossings final : btNodeOverlapCallback {
    const Vector3* positions;
    const uint32_t* triangles;
    Vector3 from, way;
    F meet;

    Crossings(const Vector3* thePositions, const uint32_t* theTriangles, Vector3 theFrom, Vector3 theWay,
              F theMeet)
        : positions(thePositions), triangles(theTriangles), from(theFrom), way(theWay), meet(theMeet) {}

    void processNode(int, int triangle) override {
        const uint32_t* corner = triangles + 3 * triangle;
        Vector3 a = positions[corner[0]], ab = positions[corner[1]] - a, ac = positions[corner[2]] - a;
        Vector3 normal = glm::cross(ab, ac);
        float across = -glm::dot(way, normal);
        if (across == 0) return;
        Vector3 toFrom = from - a, side = glm::cross(toFrom, way);
        float part = glm::dot(toFrom, normal) / across;
        float u = glm::dot(ac, side) / across, v = -glm::dot(ab, side) / across;
        constexpr float edge = -1e-5f; // no ray slips through between two triangles
        if (u < edge || v < edge || u + v > 1 - edge || !(part >= 0 && part <= 1)) return;
        meet(part, normal);
    }
};
} // namespace

// The part of a way that lies within a box; false when it passes by.
static bool Within(Vector3 from, Vector3 way, Vector3 min, Vector3 max, float& enter, float& leave) {
    enter = 0, leave = 1;
    for (int axis = 0; axis < 3; ++axis) {
        if (way[axis] == 0) {
            if (from[axis] < min[axis] || from[axis] > max[axis]) return false;
            continue;
        }
        float one = (min[axis] - from[axis]) / way[axis], other = (max[axis] - from[axis]) / way[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    return enter <= leave;
}

bool MeshTree::Ray(Vector3 origin, Vector3 to, Hit& hit) const {
    if (triangles_.empty()) return false;
    // Looked at from close by, so that a shot from far away doesn't slip through between two small triangles.
    float enter, leave;
    Vector3 whole = to - origin, margin = (max_ - min_) * 0.01f + Vector3(0.001f);
    if (!Within(origin, whole, min_ - margin, max_ + margin, enter, leave)) return false;
    Vector3 from = origin + whole * enter, way = whole * (leave - enter);

    hit.part = 2;
    Crossings nearest(positions_.data(), triangles_.data(), from, way, [&](float part, Vector3 normal) {
        if (part < hit.part) hit = {part, normal};
    });
    parts_->tree->reportRayOverlappingNodex(&nearest, Bt(from), Bt(from + way));
    if (hit.part > 1) return false;
    hit.part = enter + hit.part * (leave - enter);
    if (glm::dot(hit.normal, way) > 0) hit.normal = -hit.normal;
    return enter > 0 || !Contains(from, way);
}

// From inside a closed mesh one leaves it once more often than one enters it, ahead as well as behind. An
// open sheet, such as a wing or the ground, can't be left both ways.
bool MeshTree::Contains(Vector3 point, Vector3 direction) const {
    Vector3 reach = glm::normalize(direction) * glm::length(max_ - min_);
    int ahead = 0, behind = 0;
    Crossings count(positions_.data(), triangles_.data(), point - reach, reach * 2.0f,
                    [&](float part, Vector3 normal) {
                        bool leaves = glm::dot(normal, reach) > 0;
                        if (part > 0.5f)
                            ahead += leaves ? 1 : -1;
                        else
                            behind += leaves ? -1 : 1;
                    });
    parts_->tree->reportRayOverlappingNodex(&count, Bt(point - reach), Bt(point + reach));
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
