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

    SeasonInfo(int season, DateTime start, DateTime end, int ofList, int ofRate)
        : id(season), startTime(start), endTime(end), rankListReward(ofList), rateReward(ofRate) {}
    explicit SeasonInfo(const SeasonData& row)
        : SeasonInfo(row.ID, row.seasonStart, row.seasonEnd.AddSeconds(1), row.rankListReward,
                     row.rateReward) {}
    explicit SeasonInfo(const PlayerSeasonData& row)
        : SeasonInfo(row.currentID, row.currentSeasonStartTime, row.nextSeasonStartTime, row.rankListReward,
                     row.rateReward) {}
    // Reads a server's answer, which has no rewards. Missing values stay zero.
    explicit SeasonInfo(const nlohmann::json& answer) {
        if (!answer.is_object()) return;
        if (auto season = answer.find("seasonID"); season != answer.end() && season->is_number_integer())
            id = season->get<int>();
        for (auto [name, moment] : {std::pair("startTime", &startTime), {"endTime", &endTime}})
            if (auto text = answer.find(name); text != answer.end() && text->is_string())
                DateTime::Parse(text->get<std::string>(), *moment);
    }
};

} // namespace game
