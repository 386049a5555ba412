// Seasons, and their leaderboards with simulated rivals. Rivals aren't stored: their names and scores are
// computed from the tier, the season and the time.
#include <algorithm>
#include <cmath>
#include <random>

#include "desktop/server/Calls.h"

namespace desktop {

namespace {

struct Season {
    int64_t number, start, end;
};

Season SeasonAt(int64_t now, int64_t seasonSeconds) {
    constexpr int64_t kFirstSeasonStart = 1704067200; // Monday, 1 January 2024
    const int64_t seasonsPassed = std::max<int64_t>(0, now - kFirstSeasonStart) / seasonSeconds,
                  start = kFirstSeasonStart + seasonsPassed * seasonSeconds;
    return {seasonsPassed + 1, start, start + seasonSeconds};
}

// Returns the player's season. If the clock was ahead earlier, the player may already have been in a later
// season. They stay in that one, because it would otherwise end twice for them. More than four seasons ahead
// counts as an error and is ignored.
Season SeasonOf(const Request& request) {
    const int64_t seasonSeconds = request.settings.seasonSeconds;
    const Season currentSeason = SeasonAt(request.now, seasonSeconds);
    const std::string storedSeason =
        request.store.QueryValue("select season from users where id = ?", {request.user});
    const int64_t seasonsAhead = std::atoll(storedSeason.c_str()) - currentSeason.number;
    return seasonsAhead > 0 && seasonsAhead <= 4
               ? SeasonAt(currentSeason.start + seasonsAhead * seasonSeconds, seasonSeconds)
               : currentSeason;
}

struct Entry {
    int64_t score;
    std::string id, name, avatar;
};

constexpr const char* kRivalNames[] = {
    "Alder Voss",   "Bonny Reeve",   "Cobb Hartigan",  "Dunstan Pell",   "Edda Marlowe",  "Finn Oakham",
    "Greta Stoat",  "Harl Quillon",  "Imke Brandt",    "Jory Penhale",   "Kestrel Ann",   "Lowen Tarr",
    "Maud Thicket", "Ned Underwood", "Orla Finch",     "Perrin Slade",   "Quill Ashdown", "Rosamund Birch",
    "Silas Crake",  "Tamsin Gorse",  "Ulric Holt",     "Vesna Moor",     "Wilf Badger",   "Xanthe Rook",
    "Yorick Fenn",  "Zelda Thorn",   "Aksel Nordlund", "Bram Kettering", "Cato Wren",     "Dora Millbank",
    "Emrys Vale",   "Flora Heath",   "Gil Sorrel",     "Hanne Lund",     "Isolde Marsh",  "Jasper Teal"};
constexpr const char* kRivalPortraits[] = {"touxiang_001", "touxiang_002", "touxiang_003", "touxiang_004",
                                           "touxiang_5",   "touxiang_006", "touxiang_007"};

// The best score grows by a quarter with each tier. Some rivals score early in the season, others late.
std::vector<Entry> Rivals(int count, int64_t tier, const Season& season, int64_t now) {
    constexpr double kFirstTier = 107, kFirstTierBestScore = 30'000, kScoreStep = 60;
    std::mt19937 random(static_cast<uint32_t>(tier * 7919 + season.number));
    std::vector<const char*> shuffledNames(std::begin(kRivalNames), std::end(kRivalNames));
    std::shuffle(shuffledNames.begin(), shuffledNames.end(), random);
    const double bestScore = kFirstTierBestScore *
                             std::pow(1.25, std::clamp(static_cast<double>(tier) - kFirstTier, 0.0, 30.0)),
                 seasonFraction = static_cast<double>(std::max<int64_t>(0, now - season.start)) /
                                  static_cast<double>(season.end - season.start);
    std::vector<Entry> rivals;
    for (int i = 0; i < count; ++i) {
        const double paceExponent = 0.6 + random() % 100 / 100.0;
        const double score = bestScore * std::pow(1 - i / static_cast<double>(count), 1.5) *
                             std::pow(seasonFraction, paceExponent);
        rivals.push_back({static_cast<int64_t>(std::floor(score / kScoreStep) * kScoreStep),
                          "rival-" + std::to_string(i),
                          shuffledNames[static_cast<size_t>(i) % shuffledNames.size()],
                          kRivalPortraits[random() % std::size(kRivalPortraits)]});
    }
    return rivals;
}

} // namespace

Reply SetPlayer(const Request& request) {
    request.store.Query("update users set name = ?, avatar = ? where id = ?",
                        {request["name"], request["avatar"], request.user});
    return Reply::object();
}

Reply GetSeason(const Request& request) {
    const Season season = SeasonOf(request);
    return {{"data",
             {{"end", season.end},
              {"previous", season.number - 1},
              {"season", season.number},
              {"start", season.start}}}};
}

// Ignores scores of a season that is over.
Reply SetScore(const Request& request) {
    if (request.Number("seasonId") == SeasonOf(request).number)
        request.store.Query("update users set tier = ?, score = ?, season = ? where id = ?",
                            {std::to_string(request.Number("tier")), std::to_string(request.Number("score")),
                             std::to_string(request.Number("seasonId")), request.user});
    return Reply::object();
}

Reply GetLeaderboard(const Request& request) {
    const Season season = SeasonOf(request);
    const std::string tier = request.store.QueryValue("select tier from users where id = ?", {request.user});
    std::vector<Entry> leaderboard =
        Rivals(request.settings.rivals, std::atoll(tier.c_str()), season, request.now);
    for (const Store::Row& row :
         request.store.Query("select score * (season = ?1), id, name, avatar from users "
                             "where id = ?2 or (tier = ?3 and season = ?1)",
                             {std::to_string(season.number), request.user, tier}))
        leaderboard.push_back({std::atoll(row[0].c_str()), row[1], row[2], row[3]});
    std::ranges::stable_sort(leaderboard, [](const Entry& a, const Entry& b) { return a.score > b.score; });

    Reply entries = Reply::array();
    for (const Entry& entry : leaderboard)
        entries.push_back({{"rank", entries.size() + 1},
                           {"value", entry.score},
                           {"playerId", entry.id},
                           {"name", entry.name},
                           {"avatar", entry.avatar},
                           {"headBox", ""}});
    return {{"data", entries}};
}

} // namespace desktop
