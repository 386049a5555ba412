// Greets a new player, whose first hunt starts from here without a fee or a rival's search.
#pragma once

#include "game/ui/UIViewBase.h"

namespace game {

class HunterGuideStart : public UIViewBase {
  public:
    void GuideStartBattle();

    void OnChildStart() override;
    void OnPhysicalBack() override {} // there is nothing to go back to

    REFLECT(HunterGuideStart, UIViewBase, GuideStartBattle)
};

} // namespace game
