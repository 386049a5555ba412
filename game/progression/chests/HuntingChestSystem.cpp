#include "game/progression/chests/HuntingChestSystem.h"

#include "game/core/StillToCome.h"

namespace game {

using Rewards = HuntingChestSystem::Rewards;

// ---- Slots ----

int HuntingChestSystem::BattleGetChest(int) { return StillToCome(), -1; }
void HuntingChestSystem::StartOpenChest(int, int) { StillToCome(); }
Rewards HuntingChestSystem::OpenSlot(int, int) { return StillToCome(), Rewards(); }
void HuntingChestSystem::ShortenOpening(int, int64_t) { StillToCome(); }

// ---- Contents ----

Rewards HuntingChestSystem::OpenChest(int, bool) { return StillToCome(), Rewards(); }
Rewards HuntingChestSystem::MergeChestData(Rewards rewards, const Rewards&) { return StillToCome(), rewards; }
Rewards HuntingChestSystem::ChestRewardSort(Rewards rewards) { return StillToCome(), rewards; }
std::map<int, int> HuntingChestSystem::SplitPurchaseItemDataChest(const std::string&) {
    return StillToCome(), std::map<int, int>();
}
const char* HuntingChestSystem::SwtichChestGrade(int) { return StillToCome(), ""; }

} // namespace game
