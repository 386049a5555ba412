// The entry of an animal or a person in a level.
#pragma once

#include <memory>

#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class AIInfo : public GameData::AIItem {
  public:
    // Returns whether this is a person. Only animals need a row in HuntingPrey.
    bool IsHuman() const { return !isSpecialModel && !ordinaryModel.empty(); }
    // Copies the level's entry. Logs an error and returns false if a table has no row for it.
    bool ChangeData(const GameData::AIItem& data);
    // Creates the animal or person. `AIBase::LoadView` later loads the model as a child of `parent`. Returns
    // null if there is no class for `type`.
    std::shared_ptr<AIBase> CreatAI(Ref<SceneObject> parent) const;
};

} // namespace game
