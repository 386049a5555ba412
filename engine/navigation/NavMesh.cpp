#include "engine/navigation/NavMesh.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Rigidbody.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

constexpr float kCell = 0.2f, kCellHeight = 0.1f; // resolution in metres
constexpr float kAgentHeight = 1.8f, kAgentRadius = 0.4f, kAgentClimb = 0.4f, kMaxSlope = 45;

// ---- The triangles of the colliders ----

struct Geometry {
    std::vector<float> corners;
    std::vector<int> triangles;

    void Add(const std::vector<Vector3>& points, const std::vector<uint32_t>& indices, const Matrix4& place) {
        const int first = static_cast<int>(corners.size() / 3);
        for (Vector3 point : points) {
            const Vector3 at(place * Vector4(point, 1));
            corners.insert(corners.end(), {at.x, at.y, at.z});
        }
        const bool mirrored = glm::determinant(place) < 0; // this reverses the order of the corners
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
            for (size_t corner : {i, i + (mirrored ? 2 : 1), i + (mirrored ? 1 : 2)})
                triangles.push_back(first + static_cast<int>(indices[corner]));
    }
    // Spheres and capsules are replaced by the boxes around them.
    void AddBox(Vector3 centre, Vector3 size, const Matrix4& place) {
        std::vector<Vector3> points;
        for (int i = 0; i < 8; ++i)
            points.push_back(centre + size * (Vector3(i & 1, i >> 1 & 1, i >> 2 & 1) - 0.5f));
        Add(points, {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                     2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5},
            place);
    }
    void Add(const Collider& collider) {
        const Matrix4& place = collider.transform->LocalToWorld();
        if (auto* mesh = dynamic_cast<const MeshCollider*>(&collider)) {
            if (mesh->mesh) Add(mesh->mesh->positions, mesh->mesh->indices, place);
        } else if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
            AddBox(box->center, box->size, place);
        } else if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
            AddBox(sphere->center, Vector3(2 * sphere->radius), place);
        } else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
            Vector3 size(2 * capsule->radius);
            size[capsule->axis] = capsule->height;
            AddBox(capsule->center, size, place);
        }
    }
};

// ---- Building the mesh ----

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

rcConfig ConfigFor(Vector3 min, Vector3 max) {
    rcConfig measures{};
    measures.cs = kCell;
    measures.ch = kCellHeight;
    measures.walkableSlopeAngle = kMaxSlope;
    measures.walkableHeight = static_cast<int>(std::ceil(kAgentHeight / kCellHeight));
    measures.walkableClimb = static_cast<int>(kAgentClimb / kCellHeight);
    measures.walkableRadius = static_cast<int>(std::ceil(kAgentRadius / kCell));
    measures.maxEdgeLen = static_cast<int>(12 / kCell);
    measures.maxSimplificationError = 1.3f;
    measures.minRegionArea = 64; // in cells; smaller areas are left out
    measures.mergeRegionArea = 400;
    measures.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    measures.detailSampleDist = 6 * kCell;
    measures.detailSampleMaxError = kCellHeight;
    for (int axis = 0; axis < 3; ++axis) {
        measures.bmin[axis] = min[axis];
        measures.bmax[axis] = max[axis];
    }
    rcCalcGridSize(measures.bmin, measures.bmax, measures.cs, &measures.width, &measures.height);
    return measures;
}

// Returns the mesh in the format of the Detour library, and its size; null if there is nothing to walk on.
std::pair<unsigned char*, int> MakeData(const Geometry& land, const rcConfig& measures) {
    rcContext quiet(false);
    const int corners = static_cast<int>(land.corners.size() / 3),
              triangles = static_cast<int>(land.triangles.size() / 3);
    Owned<rcHeightfield> heights(rcAllocHeightfield(), rcFreeHeightField);
    Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
    Owned<rcPolyMesh> flat(rcAllocPolyMesh(), rcFreePolyMesh);
    Owned<rcPolyMeshDetail> detail(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
    std::vector<unsigned char> areas(static_cast<size_t>(triangles));
    rcMarkWalkableTriangles(&quiet, measures.walkableSlopeAngle, land.corners.data(), corners,
                            land.triangles.data(), triangles, areas.data());
    const bool isMade = rcCreateHeightfield(&quiet, *heights, measures.width, measures.height, measures.bmin,
                                            measures.bmax, measures.cs, measures.ch) &&
                        rcRasterizeTriangles(&quiet, land.corners.data(), corners, land.triangles.data(),
                                             areas.data(), triangles, *heights, measures.walkableClimb);
    if (!isMade) return {};
    rcFilterLowHangingWalkableObstacles(&quiet, measures.walkableClimb, *heights);
    rcFilterLedgeSpans(&quiet, measures.walkableHeight, measures.walkableClimb, *heights);
    rcFilterWalkableLowHeightSpans(&quiet, measures.walkableHeight, *heights);
    if (!rcBuildCompactHeightfield(&quiet, measures.walkableHeight, measures.walkableClimb, *heights,
                                   *open) ||
        !rcErodeWalkableArea(&quiet, measures.walkableRadius, *open) ||
        !rcBuildDistanceField(&quiet, *open) ||
        !rcBuildRegions(&quiet, *open, 0, measures.minRegionArea, measures.mergeRegionArea) ||
        !rcBuildContours(&quiet, *open, measures.maxSimplificationError, measures.maxEdgeLen, *outlines) ||
        !rcBuildPolyMesh(&quiet, *outlines, measures.maxVertsPerPoly, *flat) || flat->npolys == 0 ||
        !rcBuildPolyMeshDetail(&quiet, *flat, *open, measures.detailSampleDist, measures.detailSampleMaxError,
                               *detail))
        return {};
    std::fill_n(flat->flags, flat->npolys, static_cast<unsigned short>(1));

    dtNavMeshCreateParams all{};
    all.verts = flat->verts;
    all.vertCount = flat->nverts;
    all.polys = flat->polys;
    all.polyAreas = flat->areas;
    all.polyFlags = flat->flags;
    all.polyCount = flat->npolys;
    all.nvp = flat->nvp;
    all.detailMeshes = detail->meshes;
    all.detailVerts = detail->verts;
    all.detailVertsCount = detail->nverts;
    all.detailTris = detail->tris;
    all.detailTriCount = detail->ntris;
    all.walkableHeight = kAgentHeight;
    all.walkableRadius = kAgentRadius;
    all.walkableClimb = kAgentClimb;
    rcVcopy(all.bmin, flat->bmin);
    rcVcopy(all.bmax, flat->bmax);
    all.cs = measures.cs;
    all.ch = measures.ch;
    all.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    return dtCreateNavMeshData(&all, &data, &size) ? std::pair(data, size) : std::pair(nullptr, 0);
}

} // namespace

std::shared_ptr<NavMesh> NavMesh::Build(Vector3 min, Vector3 max, uint32_t layers) {
    Geometry land;
    PhysicsWorld& world = PhysicsWorld::Current();
    world.UpdateColliders(layers);
    for (const Collider* collider : world.Near(min, max))
        if (!collider->trigger && collider->object->IsOnOneOf(layers) &&
            !collider->object->NearestAbove<Rigidbody>())
            land.Add(*collider);
    auto [data, size] = MakeData(land, ConfigFor(min, max));
    if (!data) return nullptr;

    std::shared_ptr<NavMesh> made(new NavMesh);
    made->mesh_ = {dtAllocNavMesh(), dtFreeNavMesh};
    made->query_ = {dtAllocNavMeshQuery(), dtFreeNavMeshQuery};
    if (dtStatusFailed(made->mesh_->init(data, size, DT_TILE_FREE_DATA))) {
        dtFree(data);
        return nullptr;
    }
    return dtStatusFailed(made->query_->init(made->mesh_.get(), 2048)) ? nullptr : made;
}

NavMesh::~NavMesh() = default;

// ---- Paths ----

namespace {

struct Place {
    dtPolyRef polygon = 0; // 0 = there is no mesh at this place
    Vector3 at{0};
};

Place Find(const dtNavMeshQuery& query, Vector3 point, float within) {
    const dtQueryFilter all;
    const Vector3 reach(within);
    Place found;
    query.findNearestPoly(&point.x, &reach.x, &all, &found.polygon, &found.at.x);
    // The library searches a box, so the point may be in a corner that is too far away.
    if (glm::distance(found.at, point) > within) found.polygon = 0;
    return found;
}

} // namespace

std::optional<Vector3> NavMesh::Nearest(Vector3 point, float within) const {
    const Place found = Find(*query_, point, within);
    return found.polygon ? std::optional(found.at) : std::nullopt;
}

std::vector<Vector3> NavMesh::Way(Vector3 from, Vector3 to) const {
    constexpr int kLongest = 512; // maximum number of polygons and of corners
    const Place start = Find(*query_, from, 2), end = Find(*query_, to, 2);
    if (!start.polygon || !end.polygon) return {};
    const dtQueryFilter all;
    std::array<dtPolyRef, kLongest> polygons;
    int count = 0;
    query_->findPath(start.polygon, end.polygon, &start.at.x, &end.at.x, &all, polygons.data(), &count,
                     kLongest);
    if (count == 0 || polygons[static_cast<size_t>(count) - 1] != end.polygon) return {};
    std::vector<Vector3> corners(kLongest);
    query_->findStraightPath(&start.at.x, &end.at.x, polygons.data(), count, &corners.front().x, nullptr,
                             nullptr, &count, kLongest);
    corners.resize(static_cast<size_t>(count));
    return corners;
}

} // namespace engine
