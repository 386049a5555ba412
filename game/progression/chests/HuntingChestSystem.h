// The hunt's chests: the four slots, the chests that hunts drop, and their contents.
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
    enum SlotState { Empty, Closed, Opening, Ready }; // values of `HunterPlayerChestData::CurState`
    int
    BattleGetChest(int groundId); // puts a hunt's chest into a slot; returns its ID, or -1 if all are full
    std::shared_ptr<HunterPlayerChestData> GetChestEmptyField() const; // the first empty slot, or null
    void StartOpenChest(int chestID, int slot);
    void ShortenOpening(int chestID, int slot, int64_t seconds); // call it after a video
    // Marks chests as ready whose opening time is over. Call it before showing the slots.
    void CheckReady();
    static int DiamondsToOpen(int64_t secondsLeft); // price of opening at once; 0 in the last minutes
    // Takes the diamonds, empties the slot and grants its contents, in one transaction. Returns nothing if
    // the slot no longer holds this chest or the player has too few diamonds.
    Rewards OpenSlot(int chestID, int slot, int diamonds = 0);

    // ---- Contents ----

    // Rolls the contents, counts the chest for the player's tasks and, if `operateData` is set, grants the
    // contents. Call it in the same transaction as the payment.
    Rewards OpenChest(int chestID, bool operateData = true);
    Rewards OpenChest(const HuntingChest& chest, bool operateData = true);
    static void Grant(const HunterChestInfo& reward); // also for rewards of other sources
    // Opens the window that shows the contents of a chest that wasn't in a slot. The window returns to
    // `openedBy`. Shows nothing during a hunt.
    static void ShowOpened(int chestID, const Rewards& contents, const std::string& openedBy);
    // Adds up the counts of equal rewards.
    static Rewards MergeChestData(Rewards rewards, const Rewards& addedRewards);
    static Rewards ChestRewardSort(Rewards rewards); // in the order in which they are shown
    // Returns the IDs and counts of an item's chests. They depend on the player's newest ground.
    static std::vector<std::pair<int, int>> SplitPurchaseItemDataChest(const std::string& chests);
    static const char* SwtichChestGrade(int grade); // the grade's name, for reports
};

} // namespace game
