#include "game/player/Level.h"

#include <algorithm>

#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"

namespace game {

Level::Level(int theLevel, int theExp) : level(theLevel), exp(theExp) {
    SetToCurrentLevelData();
}

std::shared_ptr<RoleLevelData> Level::GetRoleLevelData(int level) {
    constexpr int kLastLevel = 30;
    return Table<RoleLevelData>().Where(
        [level = std::min(level, kLastLevel)](const RoleLevelData& row) { return row.level == level; });
}

void Level::SetToCurrentLevelData() {
    auto levelRow = GetRoleLevelData(level);
    maxExp = levelRow ? levelRow->exp : 0;
    reward = levelRow ? levelRow->reward : 0;
    genius = levelRow ? levelRow->genius : 0;
}

void Level::AddExp(int addedExp) {
    exp += addedExp;
    if (maxExp > 0 && exp >= maxExp) {
        exp -= maxExp;
        AddLevel(1);
    }
    OnExpChanged.Raise(exp);
}

void Level::AddLevel(int addedLevels) {
    level += addedLevels;
    OnLevelChanged.Raise(level);
    SetToCurrentLevelData();
}

} // namespace game
