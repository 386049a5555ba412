// An animal's entry in its level.
#pragma once

#include <memory>

#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class AIInfo : public GameData::AIItem {
  public:
    // People need no row in HuntingPrey.
    bool IsHuman() const { return !isSpecialModel && !ordinaryModel.empty(); }
    // Copies the level's entry. Logs an error and returns false if the tables don't know the animal.
    bool ChangeData(const GameData::AIItem& data);
    // Creates the animal. `AIBase::LoadView` later loads its model as a child of `parent`. Returns null if
    // the animal's type has no class.
    std::shared_ptr<AIBase> CreatAI(Ref<SceneObject> parent) const;
};

} // namespace game
