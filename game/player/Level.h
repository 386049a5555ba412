// How far the player has come by experience, apart from the hunter's rank.
#pragma once

#include <memory>

#include "engine/base/Event.h"

namespace game {

struct RoleLevelData;

class Level {
  public:
    Level(int level, int exp);

    int level, exp;
    int maxExp = 0; // completes the level
    int reward = 0, genius = 0;
    engine::Event<int> OnExpChanged, OnLevelChanged;

    void AddExp(int more); // one level at most a call
    void AddLevel(int more);
    void SetToCurrentLevelData();
    static std::shared_ptr<RoleLevelData> GetRoleLevelData(int level); // the last one for all beyond it
};

} // namespace game
