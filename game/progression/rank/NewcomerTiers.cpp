#include "game/progression/rank/NewcomerTiers.h"

#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/http/ServerCall.h"
#include "game/progression/rank/SeasonRules.h"

namespace game::NewcomerTiers {

Leaderboard ListOf(int tierId, int score) {
    Leaderboard list;
    auto tierRow = Row<HunterRank>(tierId);
    if (!tierRow || tierRow->isAlone != 1) return list;
    for (const auto& hunter : Table<HunterAiRank>().tableList())
        if (hunter->Rank == tierId)
            list.push_back({.Value = hunter->AloneScore,
                            .PlayerId = std::to_string(hunter->ID),
                            .Name = hunter->AiName,
                            .Avatar = hunter->AiPic});
    if (list.empty()) return list;
    auto player = Table<PlayerData>().Where();
    list.push_back({.Value = score,
                    .PlayerId = ServerCall::PlayerId(),
                    .Name = player->nickName,
                    .Avatar = player->HeadImage});
    return SeasonRules::SortByScore(std::move(list));
}

} // namespace game::NewcomerTiers
