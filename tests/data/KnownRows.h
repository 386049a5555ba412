// The rifles and grounds that a test counts on, however many the game has by now.
#pragma once

#include <set>

#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"

// Before the managers read the tables, or `Init` them again.
inline void KeepKnownRows() {
    using namespace game;
    static const std::set<int> rifles{619901, 629901, 639901, 649901, 659901, 659902};
    std::erase_if(Table<HunterWeaponData>().tableList(),
                  [](const auto& row) { return !rifles.contains(row->ID); });
    std::erase_if(Table<HuntingGround>().tableList(), [](const auto& row) { return row->ID > 3; });
}
