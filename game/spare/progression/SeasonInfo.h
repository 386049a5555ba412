// Start, end and rewards of an older season, that of the campaign. `HunterRankSystem` has the hunt's seasons.
#pragma once

#include <string>

#include <nlohmann/json.hpp>

#include "game/core/DateTime.h"
#include "game/data/config/RankTables.h"
#include "game/data/player/TaskTables.h"

namespace game {

struct SeasonInfo {
    int id = 0;
    DateTime startTime, endTime;
    int rankListReward = 0, rateReward = 0;

    SeasonInfo(int season, DateTime start, DateTime end, int listReward, int ratingReward)
        : id(season), startTime(start), endTime(end), rankListReward(listReward), rateReward(ratingReward) {}
    explicit SeasonInfo(const SeasonData& row)
        : SeasonInfo(row.ID, row.seasonStart, row.seasonEnd.AddSeconds(1), row.rankListReward,
                     row.rateReward) {}
    explicit SeasonInfo(const PlayerSeasonData& row)
        : SeasonInfo(row.currentID, row.currentSeasonStartTime, row.nextSeasonStartTime, row.rankListReward,
                     row.rateReward) {}
    // Reads a server's answer, which has no rewards. Missing values stay zero.
    explicit SeasonInfo(const nlohmann::json& serverAnswer) {
        if (!serverAnswer.is_object()) return;
        if (auto seasonID = serverAnswer.find("seasonID");
            seasonID != serverAnswer.end() && seasonID->is_number_integer())
            id = seasonID->get<int>();
        for (auto [key, time] : {std::pair("startTime", &startTime), {"endTime", &endTime}})
            if (auto timeText = serverAnswer.find(key);
                timeText != serverAnswer.end() && timeText->is_string())
                DateTime::Parse(timeText->get<std::string>(), *time);
    }
};

} // namespace game
