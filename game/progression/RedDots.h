// Badges on buttons. They show how many things wait there, such as free offers or finished tasks.
#pragma once

#include <vector>

#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

// BetterWeapons: rifles that can be unlocked or upgraded now.
REFLECT_ENUM(RedDotType, Talent = 1, Shop, Task, NewWeapons, LevelupWeapons, BetterWeapons)

// If a badge is for several kinds, it shows the number of the last one in `types`.
class RedDotItem : public Component {
  public:
    static int CountOf(RedDotType type);

    std::vector<RedDotType> types;
    Ref<SceneObject> redPoint;
    Ref<Text> RedDotNum;
    void RefreshRedDotNum();
    const std::vector<RedDotType>& GetRedDotTypes() const { return types; }
    void SetData(bool isShown);
    void OnStarted() override;
    REFLECT(RedDotItem, Component, types, redPoint, RedDotNum)
};

struct RedPointManager {
    // Returns whether a badge for these kinds is visible. `badgeNumber` is the number on it.
    static bool Check(const std::vector<RedDotType>& types, int badgeNumber);
    static void NotifyAll(RedDotType type, int badgeNumber); // shows or hides all badges for that kind
};

} // namespace game
