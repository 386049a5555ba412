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

constexpr float kCellSize = 0.2f, kCellHeight = 0.1f; // resolution in metres
constexpr float kAgentHeight = 1.8f, kAgentRadius = 0.4f, kMaxStepHeight = 0.4f, kMaxSlopeDegrees = 45;

// ---- The triangles of the colliders ----

struct Geometry {
    std::vector<float> vertexCoordinates;
    std::vector<int> vertexIndices;

    void AddTriangles(const std::vector<Vector3>& points, const std::vector<uint32_t>& indices,
                      const Matrix4& localToWorld) {
        const int firstVertexIndex = static_cast<int>(vertexCoordinates.size() / 3);
        for (Vector3 point : points) {
            const Vector3 worldPoint(localToWorld * Vector4(point, 1));
            vertexCoordinates.insert(vertexCoordinates.end(), {worldPoint.x, worldPoint.y, worldPoint.z});
        }
        const bool isMirrored = glm::determinant(localToWorld) < 0; // this reverses the order of the corners
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
            for (size_t corner : {i, i + (isMirrored ? 2 : 1), i + (isMirrored ? 1 : 2)})
                vertexIndices.push_back(firstVertexIndex + static_cast<int>(indices[corner]));
    }
    // Spheres and capsules are replaced by the boxes around them.
    void AddBox(Vector3 centre, Vector3 size, const Matrix4& localToWorld) {
        std::vector<Vector3> points;
        for (int i = 0; i < 8; ++i)
            points.push_back(centre + size * (Vector3(i & 1, i >> 1 & 1, i >> 2 & 1) - 0.5f));
        AddTriangles(points, {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                              2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5},
                     localToWorld);
    }
    void AddCollider(const Collider& collider) {
        const Matrix4& localToWorld = collider.transform->LocalToWorld();
        if (auto* meshCollider = dynamic_cast<const MeshCollider*>(&collider)) {
            if (meshCollider->mesh)
                AddTriangles(meshCollider->mesh->positions, meshCollider->mesh->indices, localToWorld);
        } else if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
            AddBox(box->center, box->size, localToWorld);
        } else if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
            AddBox(sphere->center, Vector3(2 * sphere->radius), localToWorld);
        } else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
            Vector3 size(2 * capsule->radius);
            size[capsule->axis] = capsule->height;
            AddBox(capsule->center, size, localToWorld);
        }
    }
};

// ---- Building the mesh ----

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

rcConfig MakeConfig(Vector3 min, Vector3 max) {
    rcConfig config{};
    config.cs = kCellSize;
    config.ch = kCellHeight;
    config.walkableSlopeAngle = kMaxSlopeDegrees;
    config.walkableHeight = static_cast<int>(std::ceil(kAgentHeight / kCellHeight));
    config.walkableClimb = static_cast<int>(kMaxStepHeight / kCellHeight);
    config.walkableRadius = static_cast<int>(std::ceil(kAgentRadius / kCellSize));
    config.maxEdgeLen = static_cast<int>(12 / kCellSize);
    config.maxSimplificationError = 1.3f;
    config.minRegionArea = 64; // in cells; smaller areas are left out
    config.mergeRegionArea = 400;
    config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    config.detailSampleDist = 6 * kCellSize;
    config.detailSampleMaxError = kCellHeight;
    for (int axis = 0; axis < 3; ++axis) {
        config.bmin[axis] = min[axis];
        config.bmax[axis] = max[axis];
    }
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
    return config;
}

// Returns the mesh in the format of the Detour library, and its size; null if there is nothing to walk on.
std::pair<unsigned char*, int> MakeNavMeshData(const Geometry& geometry, const rcConfig& config) {
    rcContext context(false);
    const int vertexCount = static_cast<int>(geometry.vertexCoordinates.size() / 3),
              triangleCount = static_cast<int>(geometry.vertexIndices.size() / 3);
    Owned<rcHeightfield> heightfield(rcAllocHeightfield(), rcFreeHeightField);
    Owned<rcCompactHeightfield> compactHeightfield(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
    Owned<rcContourSet> contours(rcAllocContourSet(), rcFreeContourSet);
    Owned<rcPolyMesh> polyMesh(rcAllocPolyMesh(), rcFreePolyMesh);
    Owned<rcPolyMeshDetail> detailMesh(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
    std::vector<unsigned char> triangleAreaTypes(static_cast<size_t>(triangleCount));
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, geometry.vertexCoordinates.data(),
                            vertexCount, geometry.vertexIndices.data(), triangleCount,
                            triangleAreaTypes.data());
    const bool isRasterized = rcCreateHeightfield(&context, *heightfield, config.width, config.height,
                                                  config.bmin, config.bmax, config.cs, config.ch) &&
                              rcRasterizeTriangles(&context, geometry.vertexCoordinates.data(), vertexCount,
                                                   geometry.vertexIndices.data(), triangleAreaTypes.data(),
                                                   triangleCount, *heightfield, config.walkableClimb);
    if (!isRasterized) return {};
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *heightfield);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *heightfield);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *heightfield);
    if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *heightfield,
                                   *compactHeightfield) ||
        !rcErodeWalkableArea(&context, config.walkableRadius, *compactHeightfield) ||
        !rcBuildDistanceField(&context, *compactHeightfield) ||
        !rcBuildRegions(&context, *compactHeightfield, 0, config.minRegionArea, config.mergeRegionArea) ||
        !rcBuildContours(&context, *compactHeightfield, config.maxSimplificationError, config.maxEdgeLen,
                         *contours) ||
        !rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polyMesh) || polyMesh->npolys == 0 ||
        !rcBuildPolyMeshDetail(&context, *polyMesh, *compactHeightfield, config.detailSampleDist,
                               config.detailSampleMaxError, *detailMesh))
        return {};
    std::fill_n(polyMesh->flags, polyMesh->npolys, static_cast<unsigned short>(1));

    dtNavMeshCreateParams params{};
    params.verts = polyMesh->verts;
    params.vertCount = polyMesh->nverts;
    params.polys = polyMesh->polys;
    params.polyAreas = polyMesh->areas;
    params.polyFlags = polyMesh->flags;
    params.polyCount = polyMesh->npolys;
    params.nvp = polyMesh->nvp;
    params.detailMeshes = detailMesh->meshes;
    params.detailVerts = detailMesh->verts;
    params.detailVertsCount = detailMesh->nverts;
    params.detailTris = detailMesh->tris;
    params.detailTriCount = detailMesh->ntris;
    params.walkableHeight = kAgentHeight;
    params.walkableRadius = kAgentRadius;
    params.walkableClimb = kMaxStepHeight;
    rcVcopy(params.bmin, polyMesh->bmin);
    rcVcopy(params.bmax, polyMesh->bmax);
    params.cs = config.cs;
    params.ch = config.ch;
    params.buildBvTree = true;
    unsigned char* navMeshData = nullptr;
    int dataSize = 0;
    return dtCreateNavMeshData(&params, &navMeshData, &dataSize) ? std::pair(navMeshData, dataSize)
                                                                 : std::pair(nullptr, 0);
}

} // namespace

std::shared_ptr<NavMesh> NavMesh::Build(Vector3 min, Vector3 max, uint32_t layers) {
    Geometry geometry;
    PhysicsWorld& world = PhysicsWorld::Current();
    world.UpdateColliders(layers);
    for (const Collider* collider : world.CollidersInBox(min, max))
        if (!collider->trigger && collider->object->IsOnOneOf(layers) &&
            !collider->object->NearestAbove<Rigidbody>())
            geometry.AddCollider(*collider);
    auto [navMeshData, dataSize] = MakeNavMeshData(geometry, MakeConfig(min, max));
    if (!navMeshData) return nullptr;

    std::shared_ptr<NavMesh> navMesh(new NavMesh);
    navMesh->mesh_ = {dtAllocNavMesh(), dtFreeNavMesh};
    navMesh->query_ = {dtAllocNavMeshQuery(), dtFreeNavMeshQuery};
    if (dtStatusFailed(navMesh->mesh_->init(navMeshData, dataSize, DT_TILE_FREE_DATA))) {
        dtFree(navMeshData);
        return nullptr;
    }
    return dtStatusFailed(navMesh->query_->init(navMesh->mesh_.get(), 2048)) ? nullptr : navMesh;
}

NavMesh::~NavMesh() = default;

// ---- Paths ----

namespace {

struct MeshPoint {
    dtPolyRef polygon = 0; // 0 = there is no mesh near the point
    Vector3 position{0};
};

MeshPoint FindMeshPoint(const dtNavMeshQuery& query, Vector3 point, float maxDistance) {
    const dtQueryFilter filter;
    const Vector3 halfExtents(maxDistance);
    MeshPoint nearestPoint;
    query.findNearestPoly(&point.x, &halfExtents.x, &filter, &nearestPoint.polygon, &nearestPoint.position.x);
    // The library searches a box, so the point may be in a corner that is too far away.
    if (glm::distance(nearestPoint.position, point) > maxDistance) nearestPoint.polygon = 0;
    return nearestPoint;
}

} // namespace

std::optional<Vector3> NavMesh::Nearest(Vector3 point, float maxDistance) const {
    const MeshPoint nearestPoint = FindMeshPoint(*query_, point, maxDistance);
    return nearestPoint.polygon ? std::optional(nearestPoint.position) : std::nullopt;
}

std::vector<Vector3> NavMesh::Way(Vector3 from, Vector3 to) const {
    constexpr int kMaxPathElements = 512; // maximum number of polygons and of corners
    const MeshPoint start = FindMeshPoint(*query_, from, 2), end = FindMeshPoint(*query_, to, 2);
    if (!start.polygon || !end.polygon) return {};
    const dtQueryFilter filter;
    std::array<dtPolyRef, kMaxPathElements> polygons;
    int elementCount = 0;
    query_->findPath(start.polygon, end.polygon, &start.position.x, &end.position.x, &filter, polygons.data(),
                     &elementCount, kMaxPathElements);
    if (elementCount == 0 || polygons[static_cast<size_t>(elementCount) - 1] != end.polygon) return {};
    std::vector<Vector3> corners(kMaxPathElements);
    query_->findStraightPath(&start.position.x, &end.position.x, polygons.data(), elementCount,
                             &corners.front().x, nullptr, nullptr, &elementCount, kMaxPathElements);
    corners.resize(static_cast<size_t>(elementCount));
    return corners;
}

} // namespace engine
