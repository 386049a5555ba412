#include "game/campaign/levels/PointGroup.h"

#include <algorithm>

#include "engine/base/Random.h"

namespace game {

int PointGroup::AliveCount() const {
    return static_cast<int>(
        std::ranges::count_if(roles, [](const Ref<IRole>& role) { return role && !role->isDead(); }));
}

PVPPointItem* PointGroup::AddRole(Ref<IRole> role, int ignoreIndex) {
    std::vector<PVPPointItem*> freePoints;
    for (PVPPointItem& point : spawnPoints)
        if (!point.OwnRole() && point.id != ignoreIndex) freePoints.push_back(&point);
    if (freePoints.empty()) return nullptr;
    PVPPointItem* chosenPoint = Random::Pick(freePoints);
    chosenPoint->SpawnRole(role);
    roles.push_back(role);
    return chosenPoint;
}

void PointGroup::RemoveRole(PVPPointItem& spawnPoint) {
    std::erase_if(roles, [&](const Ref<IRole>& role) { return role == spawnPoint.role; });
    spawnPoint.RemoveRole();
}

} // namespace game
