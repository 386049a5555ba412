#include "game/progression/chests/HuntingChestSystem.h"

#include "game/core/StillToCome.h"

namespace game {

using Rewards = HuntingChestSystem::Rewards;

// ---- Slots ----

int HuntingChestSystem::BattleGetChest(int) { return StillToCome(), -1; }
void HuntingChestSystem::StartOpenChest(int, int) { StillToCome(); }
void HuntingChestSystem::ShortenOpening(int, int64_t) { StillToCome(); }
int HuntingChestSystem::DiamondsToOpen(int64_t) { return StillToCome(), 0; }
Rewards HuntingChestSystem::OpenSlot(int, int, int) { return StillToCome(), Rewards(); }

// ---- Contents ----

Rewards HuntingChestSystem::OpenChest(int, bool) { return StillToCome(), Rewards(); }
Rewards HuntingChestSystem::MergeChestData(Rewards rewards, const Rewards&) { return StillToCome(), rewards; }
Rewards HuntingChestSystem::ChestRewardSort(Rewards rewards) { return StillToCome(), rewards; }
std::vector<std::pair<int, int>> HuntingChestSystem::SplitPurchaseItemDataChest(const std::string&) {
    return StillToCome(), std::vector<std::pair<int, int>>();
}
const char* HuntingChestSystem::SwtichChestGrade(int) { return StillToCome(), ""; }

} // namespace game
