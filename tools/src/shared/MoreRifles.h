// Gives the game more rifles than it has today, to test its windows with them.
#pragma once

#include <vector>

#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/CultivateSystem.h"

namespace tools {

// Adds copies of the existing rifles with new IDs, until there are `count`. The player owns every other copy.
// Call it while no window shows a rifle, because the arsenal is created again.
inline void HaveRifles(size_t count) {
    using namespace game;
    constexpr int kStep = 1'000'000;
    auto& rifles = Table<HunterWeaponData>().tableList();
    const std::vector existing = rifles;
    for (size_t i = existing.size(); i < count; ++i) {
        const int from = existing[i % existing.size()]->ID, id = from + kStep * static_cast<int>(i);
        auto add = [](const auto& row, auto&& change) {
            auto made = std::make_shared<std::decay_t<decltype(*row)>>(*row);
            change(*made);
            Table<std::decay_t<decltype(*row)>>().tableList().push_back(made);
        };
        add(Row<HunterWeaponData>(from), [&](HunterWeaponData& row) { row.ID = id; });
        add(Row<WeaponData>(from), [&](WeaponData& row) { row.ID = row.weaponID = id; });
        for (const auto& level : std::vector(Table<HunterWeaponUpgrade>().tableList()))
            if (level->weaponId == from) add(level, [&](HunterWeaponUpgrade& row) { row.weaponId = id; });
        if (i % 2) continue;
        HunterPlayerWeaponData owned;
        owned.WeaponID = id;
        owned.Level = 1;
        Table<HunterPlayerWeaponData>().Insert(owned);
    }
    CultivateSystem::Instance().Init({});
}

} // namespace tools
