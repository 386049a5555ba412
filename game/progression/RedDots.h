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
    const std::vector<RedDotType>& GetRedDotTypes() const { return types; }
    void SetData(bool isShown);
    void OnStarted() override;
    REFLECT(RedDotItem, engine::Component, types, redPoint, RedDotNum)
};

struct RedPointManager {
    // Whether something waits behind a button of these kinds that shows this number.
    static bool Check(const std::vector<RedDotType>& types, int number);
    static void NotifyAll(RedDotType type, int number); // to all buttons of that kind
};

} // namespace game
