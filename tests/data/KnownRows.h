// Reduces the tables to the rifles and grounds that tests rely on, so that new ones don't change their
// results.
#pragma once

#include <set>

#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"

// Call it before the managers read the tables, or `Init` the managers again.
inline void KeepKnownRows() {
    using namespace game;
    static const std::set<int> knownRifles{619901, 629901, 639901, 649901, 659901, 659902};
    std::erase_if(Table<HunterWeaponData>().tableList(),
                  [](const auto& row) { return !knownRifles.contains(row->ID); });
    std::erase_if(Table<HuntingGround>().tableList(), [](const auto& row) { return row->ID > 3; });
}
