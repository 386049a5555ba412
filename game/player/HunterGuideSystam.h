// Progress of the tutorial: the guided first hunt, and the guide to the first chests.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(ChestGuide, None, OneEnterMainUI, OneEnterChestUI, TowEnterMainUI, TowEnterChestUI, End)

class HunterGuideSystam {
  public:
    HunterGuideSystam();

    bool IsHunterGuideEnd, IsChestGuideEnd;
    ChestGuide CurChestGuide = ChestGuide::None; // not saved: starts over with the game

    void GuideEnd();
    void ChestGuideEnd();
    void ChangeChestGuide(ChestGuide chestGuide); // does nothing once the guide has ended
};

bool IsTutorial(); // whether the guided first hunt still has to be finished

} // namespace game
