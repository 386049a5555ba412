// Gives the game more rifles than it has today, to test its windows with them.
#pragma once

#include <vector>

#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/CultivateSystem.h"

namespace tools {

// Adds copies of the existing rifles with new IDs, until there are `totalCount`. The player owns every other
// copy. Call it while no window shows a rifle, because the arsenal is created again.
inline void AddRiflesUpTo(size_t totalCount) {
    using namespace game;
    constexpr int kIDStep = 1'000'000;
    auto& rifles = Table<HunterWeaponData>().tableList();
    const std::vector existingRifles = rifles;
    for (size_t i = existingRifles.size(); i < totalCount; ++i) {
        const int existingID = existingRifles[i % existingRifles.size()]->ID,
                  newID = existingID + kIDStep * static_cast<int>(i);
        auto addCopy = [](const auto& row, auto&& changeCopy) {
            auto copy = std::make_shared<std::decay_t<decltype(*row)>>(*row);
            changeCopy(*copy);
            Table<std::decay_t<decltype(*row)>>().tableList().push_back(copy);
        };
        addCopy(Row<HunterWeaponData>(existingID), [&](HunterWeaponData& row) { row.ID = newID; });
        addCopy(Row<WeaponData>(existingID), [&](WeaponData& row) { row.ID = row.weaponID = newID; });
        for (const auto& upgrade : std::vector(Table<HunterWeaponUpgrade>().tableList()))
            if (upgrade->weaponId == existingID)
                addCopy(upgrade, [&](HunterWeaponUpgrade& row) { row.weaponId = newID; });
        if (i % 2) continue;
        HunterPlayerWeaponData ownedRifle;
        ownedRifle.WeaponID = newID;
        ownedRifle.Level = 1;
        Table<HunterPlayerWeaponData>().Insert(ownedRifle);
    }
    CultivateSystem::Instance().Init({});
}

} // namespace tools
