// Creates the people and animals that nobody hunts, for the atmosphere: the level's `AtmosphereAiInfo`. Each
// appears after its delay, those with `isTTT` repeatedly. They are removed at the end of the battle.
#pragma once

#include <memory>
#include <vector>

#include "game/campaign/battle/DisposeTools.h"
#include "game/core/Singleton.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class InitGlobalNpc : public Singleton<InitGlobalNpc> {
  public:
    void Create(const LevelInfo& level); // replaces those of an earlier call
    void Dispose();
    void FreeOnLastArrow(); // freezes the people, and creates no more
    void UnFreeze();        // lets them move again
    void RemoveAI(AIBase& ai);

    std::vector<std::shared_ptr<AIBase>> aiBases;

    // Makes the creature start halfway: removes the first half of the path, and moves the start to the new
    // first point. Leaves a path of at most two points as it is.
    static void FromMidRoute(GameData::AIItem& creatureEntry);

  private:
    Routine CreateAI(GameData::AIItem creatureEntry); // after its delay, and repeatedly with `isTTT`
    void CreateAIFuc(GameData::AIItem creatureEntry, bool startsMidRoute); // at once
    Ref<SceneObject> CreatureRoot();

    DisposeTools disposeTools_; // the running `CreateAI` routines
    // Only freed later, because a creature's own `Destroy` calls `RemoveAI`.
    std::vector<std::shared_ptr<AIBase>> removedAIs_;
};

} // namespace game
