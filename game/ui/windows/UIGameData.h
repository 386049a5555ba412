// Flags that a few screens share for as long as the game runs. Nothing here is stored.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class UIGameData : public Singleton<UIGameData> {
  public:
    bool CantDownCloudUserInfoConfirm = false; // the cloud's save must not be fetched now
    bool updateWeaponPart = false;
    float WeaponPartVipTime = 0; // factor on a part's upgrade time for members

    // What a talent point costs: the first one, and how much more each next one.
    int TalentBuyBaseGold();
    int TalentBuyAddGold();

  private:
    int talentBuyBaseGold = 0, talentBuyAddGold = 0;
};

} // namespace game
