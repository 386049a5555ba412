#include "game/progression/rank/SeasonRules.h"

#include <algorithm>

#include "game/core/Util.h"

namespace game::SeasonRules {

Move MoveAtEnd(const std::vector<std::shared_ptr<HunterRank>>& tiers, int tierId, int place) {
    auto foundTier = std::ranges::find_if(tiers, [=](const auto& each) { return each->ID == tierId; });
    if (foundTier == tiers.end()) return {};
    const HunterRank& tierRow = **foundTier;
    if (tierRow.areaA > 0 && place <= tierRow.areaA)
        return {SeasonEndState::Up, tierId < tiers.back()->ID ? tierId + 1 : kFirstTier};
    if (tierRow.areaC == 0 || place <= tierRow.areaB) return {SeasonEndState::Mid, tierId};
    return {SeasonEndState::Down, tierId > tiers.front()->ID ? tierId - 1 : kFirstTier};
}

int ChestFor(const HunterRank& tier, int place) {
    if (tier.award.empty() || place < 1) return 0;
    std::vector<std::string_view> chests = Util::Split(tier.award, '|');
    const size_t index = static_cast<size_t>(place) - 1;
    return index < chests.size() ? Util::ToInt(chests[index]) : 0;
}

Leaderboard SortByScore(Leaderboard list) {
    std::ranges::stable_sort(list, [](const auto& a, const auto& b) { return a.Value > b.Value; });
    for (int place = 0; HunterRankDataInfo & each : list) each.Rank = ++place;
    return list;
}

int PlaceOf(std::string_view playerId, const Leaderboard& list) {
    for (const HunterRankDataInfo& each : list)
        if (each.PlayerId == playerId) return each.Rank;
    return 0;
}

} // namespace game::SeasonRules
