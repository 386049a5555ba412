// The player's level, which grows with experience. Independent of the hunter's rank.
#pragma once

#include <memory>

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

struct RoleLevelData;

class Level {
  public:
    Level(int level, int exp);

    int level, exp;
    int maxExp = 0; // experience that completes the level
    int reward = 0, genius = 0;
    Event<int> OnExpChanged, OnLevelChanged;

    void AddExp(int addedExp); // raises the level at most once per call
    void AddLevel(int addedLevels);
    void SetToCurrentLevelData();
    // Returns the row of a level; above level 30, that of level 30.
    static std::shared_ptr<RoleLevelData> GetRoleLevelData(int level);
};

} // namespace game
