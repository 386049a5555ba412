// Spawn points of groups that fight each other:
//
//     if (PVPPointItem* spawn = group.AddRole(hunter)) hunter->SetPosDir(spawn->point, spawn->rotate);
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/core/SceneName.h"
#include "game/world/role/IRole.h"

namespace game {

struct PVPPointItem {
    Vector3 point{0}, rotate{0};
    REFLECT(PVPPointItem, void, point, rotate)

    int id = 0;
    Ref<IRole> role;
    bool OwnRole() const { return bool(role); } // whether the point is taken
    void SpawnRole(Ref<IRole> newRole) { role = newRole; }
    void RemoveRole() { role = nullptr; }
};

struct PointGroup {
    int32_t id = 0;
    std::vector<PVPPointItem> spawnPoints;
    REFLECT(PointGroup, void, id, spawnPoints)

    std::vector<Ref<IRole>> roles;
    int AliveCount() const;
    // Puts the role on a random free point, but never on the one with the ID `ignoreIndex`. Returns null if
    // all are taken.
    PVPPointItem* AddRole(Ref<IRole> role, int ignoreIndex = -1);
    void RemoveRole(PVPPointItem& spawnPoint);
};

struct PVPLevelInfo {
    uint32_t ID = 0;
    std::string title;
    SceneName sceneName{};
    Vector3 startCameraPos{0}, endCameraPos{0}, startCameraRotate{0};
    std::vector<PointGroup> pointGroups;
    float fovMul = 1;
    REFLECT(PVPLevelInfo, void, ID, title, sceneName, startCameraPos, endCameraPos, startCameraRotate,
            pointGroups, fovMul)
};

} // namespace game
