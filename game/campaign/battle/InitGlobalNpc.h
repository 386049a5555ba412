// Who is about for the mood of a place and hunted by nobody: the level's `AtmosphereAiInfo`. They come when
// their time has come, some of them again and again, and go with the battle.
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
    void Create(const LevelInfo& level); // those of an earlier call go
    void Dispose();
    void FreeOnLastArrow(); // nobody more comes, and all stand still,
    void GoOn();            // until now
    void RemoveAI(AIBase& ai);

    std::vector<std::shared_ptr<AIBase>> aiBases;

    // From the middle of a way on: its second half, beginning there. Two points are none too many.
    static void FromMidRoute(GameData::AIItem& item);

  private:
    Routine CreateAI(GameData::AIItem item);
    void CreateAIFuc(GameData::AIItem item, bool isMidRoute);
    Ref<SceneObject> Root();

    DisposeTools disposeTools_;
    std::vector<std::shared_ptr<AIBase>> gone_; // just now, by themselves: they aren't done yet
};

} // namespace game
