#include "game/progression/rank/HunterRankSystem.h"

#include "game/core/StillToCome.h"

namespace game {

HunterRankSystem::HunterRankSystem(AsyncLoadProcess process) { process.SetComplete(); }

bool HunterRankSystem::CheckCanEnterBattle() const { return StillToCome(), false; }
void HunterRankSystem::CheckBattleEndRefreshRank() { StillToCome(); }
void HunterRankSystem::RefreshList(std::function<void()>) { StillToCome(); }
Leaderboard HunterRankSystem::GetLocalSeasonData() const { return StillToCome(), Leaderboard(); }
void HunterRankSystem::FinishSeason(std::function<void(int, const std::vector<HunterChestInfo>&)>) {
    StillToCome();
}

} // namespace game
