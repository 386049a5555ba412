// Values that aren't saved. The game only reads `WeaponPartVipTime`.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class UIGameData : public Singleton<UIGameData> {
  public:
    bool CantDownCloudUserInfoConfirm = false; // the cloud save needs a newer game; nothing reads this flag
    bool updateWeaponPart = false;
    float WeaponPartVipTime = 0; // factor on the upgrade time of a rifle part, for members

    // Price of the first talent point, and how much more each further one costs.
    int TalentBuyBaseGold();
    int TalentBuyAddGold();

  private:
    int talentBuyBaseGold = 0, talentBuyAddGold = 0;
};

} // namespace game
