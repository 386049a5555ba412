// Chests: the four slots, what a hunt drops, and what lies inside.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/data/config/ShopTables.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/TaskTables.h"
#include "game/progression/chests/HunterChestInfo.h"

namespace game {

class HuntingChestSystem {
  public:
    using Rewards = std::vector<HunterChestInfo>;

    // ---- Slots ----
    enum SlotState { Empty, Closed, Opening, Ready }; // as the rows have it
    int BattleGetChest(int ground); // after a hunt there that wasn't lost; -1 when all slots are full
    std::shared_ptr<HunterPlayerChestData> GetChestEmptyField() const; // the first empty slot, or none
    void StartOpenChest(int chestID, int slot);
    void ShortenOpening(int chestID, int slot, int64_t seconds); // by a video
    // What has been opening long enough is ready from now on. Whoever draws the slots asks for it first.
    void CheckReady();
    static int DiamondsToOpen(int64_t secondsLeft); // at once; nothing in the last minutes
    // Takes the diamonds, empties the slot and grants what was in it, as one deal. Nothing when it holds no
    // such chest any more, or the player has too few.
    Rewards OpenSlot(int chestID, int slot, int diamonds = 0);

    // ---- Contents ----
    // Rolls and grants them. Inside `Together` with what the chest cost.
    Rewards OpenChest(int chestID, bool operateData = true);
    Rewards OpenChest(const HuntingChest& chest, bool operateData = true);
    static void Grant(const HunterChestInfo& reward); // whoever gives it
    // The window that shows what came out of a chest that was opened outside the slots, and then leads back
    // to `openedBy`. Not during a hunt: there the player just has it.
    static void ShowOpened(int chestID, const Rewards& contents, const std::string& openedBy);
    static Rewards MergeChestData(Rewards rewards, const Rewards& more); // one line for each thing
    static Rewards ChestRewardSort(Rewards rewards);                     // as they are shown
    // Chest and count, as the good lists them; those of the player's newest ground.
    static std::vector<std::pair<int, int>> SplitPurchaseItemDataChest(const std::string& chests);
    static const char* SwtichChestGrade(int grade); // for reports
};

} // namespace game
