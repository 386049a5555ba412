// How far the player has been shown around: the guided first hunt, and the way to the first chests.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(ChestGuide, None, OneEnterMainUI, OneEnterChestUI, TowEnterMainUI, TowEnterChestUI, End)

class HunterGuideSystam {
  public:
    HunterGuideSystam();

    bool IsHunterGuideEnd, IsChestGuideEnd;
    ChestGuide CurChestGuide = ChestGuide::None; // begins anew with each start of the game

    void GuideEnd();
    void ChestGuideEnd();
    void ChangeChestGuide(ChestGuide chestGuide); // does nothing once the guide has ended
};

bool IsTutorial(); // the guided first hunt is still to come, or goes on

} // namespace game
