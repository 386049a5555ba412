// An animal as its level describes it.
#pragma once

#include <memory>

#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class AIInfo : public GameData::AIItem {
  public:
    bool IsHuman() const { return !isSpecialModel && !ordinaryModel.empty(); } // needs no row among the prey
    // False, with a log line, when the tables don't know such an animal.
    bool ChangeData(const GameData::AIItem& data);
    // Without its looks: `AIBase::LoadView` brings them, below `parent`. None for a kind that has no class.
    std::shared_ptr<AIBase> CreatAI(Ref<SceneObject> parent) const;
};

} // namespace game
