#include "game/campaign/levels/PointGroup.h"

#include <algorithm>

#include "engine/base/Random.h"

namespace game {

int PointGroup::AliveCount() const {
    return static_cast<int>(
        std::ranges::count_if(roles, [](const Ref<IRole>& role) { return role && !role->isDead(); }));
}

PVPPointItem* PointGroup::AddRole(Ref<IRole> role, int ignoreIndex) {
    std::vector<PVPPointItem*> free;
    for (PVPPointItem& point : spawnPoints)
        if (!point.OwnRole() && point.id != ignoreIndex) free.push_back(&point);
    if (free.empty()) return nullptr;
    PVPPointItem* chosen = Random::Pick(free);
    chosen->SpawnRole(role);
    roles.push_back(role);
    return chosen;
}

void PointGroup::RemoveRole(PVPPointItem& item) {
    std::erase_if(roles, [&](const Ref<IRole>& role) { return role == item.role; });
    item.RemoveRole();
}

} // namespace game
