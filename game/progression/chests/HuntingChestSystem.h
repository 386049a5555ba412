// Chests: the four slots, what a hunt drops, and what lies inside.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/WorldTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/chests/HunterChestInfo.h"

namespace game {

class HuntingChestSystem {
  public:
    using Rewards = std::vector<HunterChestInfo>;

    // ---- Slots ----
    int BattleGetChest(int testGround = 0); // after a hunt that wasn't lost; -1 when all slots are full
    void StartOpenChest(int chestID, int slot);
    // Empties the slot and grants what was in it, as one deal. Nothing when it holds no such chest any more.
    Rewards OpenSlot(int chestID, int slot);
    void ShortenOpening(int slot, int64_t seconds); // by a video

    // ---- Contents ----
    // Rolls and grants them. Inside `Together` with what the chest cost.
    Rewards OpenChest(int chestID, bool operateData = true);
    static Rewards MergeChestData(Rewards rewards, const Rewards& more); // one line for each thing
    static Rewards ChestRewardSort(Rewards rewards);                     // as they are shown
    static std::map<int, int> SplitPurchaseItemDataChest(const std::string& chests); // chest and count
    static const char* SwtichChestGrade(int grade);                                  // for reports
};

} // namespace game
