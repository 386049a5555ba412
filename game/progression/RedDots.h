// Numbers on buttons: how much waits behind them.
#pragma once

#include <vector>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

// BetterWeapons: rifles that can be unlocked or made stronger now.
REFLECT_ENUM(RedDotType, Talent = 1, Shop, Task, NewWeapons, LevelupWeapons, BetterWeapons)

// One that stands for several kinds shows the number of the last.
class RedDotItem : public engine::Component {
  public:
    static int Waiting(RedDotType type);

    std::vector<RedDotType> types;
    Ref<SceneObject> redPoint;
    Ref<Text> RedDotNum;
    void RefreshRedDotNum();
    void OnStarted() override;
    REFLECT(RedDotItem, engine::Component, types, redPoint, RedDotNum)
};

} // namespace game
