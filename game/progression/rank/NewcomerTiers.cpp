#include "game/progression/rank/NewcomerTiers.h"

#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/http/ServerCall.h"
#include "game/progression/rank/SeasonRules.h"

namespace game::NewcomerTiers {

Leaderboard ListOf(int tier, int score) {
    Leaderboard list;
    auto row = Row<HunterRank>(tier);
    if (!row || row->isAlone != 1) return list;
    for (const auto& robot : Table<HunterAiRank>().tableList())
        if (robot->Rank == tier)
            list.push_back({.Value = robot->AloneScore,
                            .PlayerId = std::to_string(robot->ID),
                            .Name = robot->AiName,
                            .Avatar = robot->AiPic});
    if (list.empty()) return list;
    auto player = Table<PlayerData>().Where();
    list.push_back({.Value = score,
                    .PlayerId = ServerCall::PlayerId(),
                    .Name = player->nickName,
                    .Avatar = player->HeadImage});
    return SeasonRules::ByScore(std::move(list));
}

} // namespace game::NewcomerTiers
