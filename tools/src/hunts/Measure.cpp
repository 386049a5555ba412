#include "tools/src/hunts/Measure.h"

#include <algorithm>
#include <cstdio>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "tools/src/hunts/Career.h"
#include "tools/src/hunts/HuntRunner.h"
#include "tools/src/hunts/Person.h"

using namespace game;

namespace {

// From the first rifle to the best that a player of the last ground can hope for. Each ground is hunted with
// five of these rifles.
constexpr OwnedRifle kMeasuredRifles[] = {{619901, 1}, {629901, 4}, {639901, 5},
                                          {649901, 5}, {659902, 4}, {659901, 13}};
constexpr int kPracticeHours[] = {0, 2, 8};

std::shared_ptr<HuntingGround> GroundOf(int mission) {
    for (const auto& ground : Table<HuntingGround>().tableList())
        for (std::string_view missionText : Util::Split(ground->ConnectLevel, '|'))
            if (Util::ToInt(missionText) == mission) return ground;
    throw std::runtime_error("no ground has mission " + std::to_string(mission));
}

std::string JoinSorted(std::vector<int> numbers) {
    std::ranges::sort(numbers);
    std::string text;
    for (int number : numbers) text += (text.empty() ? "" : "|") + std::to_string(number);
    return text;
}

} // namespace

void MeasureHunts(int mission, int huntCount, uint64_t seed) {
    HuntRunner runner(seed);
    const auto ground = GroundOf(mission);
    for (const OwnedRifle& rifle :
         std::span(kMeasuredRifles).subspan(TooStrongRifleIndex(*ground, kMeasuredRifles, 2, 2) - 2, 5)) {
        runner.GrantRifle(rifle.id, rifle.level);
        for (const Person& person : kPeople)
            for (int hours : kPracticeHours) {
                std::vector<int> scores;
                HuntResult totals;
                for (int huntIndex = 0; huntIndex < huntCount; ++huntIndex) {
                    const HuntResult result = runner.Hunt({.ground = ground->ID,
                                                           .mission = mission,
                                                           .hunter = person.kind,
                                                           .skill = person.SkillAfter(hours),
                                                           .rifle = rifle.id});
                    scores.push_back(result.score);
                    totals.seconds += result.seconds;
                    totals.kills += result.kills;
                    totals.hearts += result.hearts;
                    totals.brains += result.brains;
                }
                std::printf("%s,%d,%d,%d,%d,%.0f,%.2f,%.2f,%.2f,%s\n", person.name, hours, mission, rifle.id,
                            rifle.level, totals.seconds / huntCount, 1.0 * totals.kills / huntCount,
                            1.0 * totals.hearts / huntCount, 1.0 * totals.brains / huntCount,
                            JoinSorted(scores).c_str());
            }
    }
    std::string playList; // "LISTED_REAL|LISTED_REAL|…", see `RivalPlay`
    for (const RivalPlay& play : runner.RivalPlays(mission))
        playList += fmt::format("{}{}_{}", playList.empty() ? "" : "|", play.listedScore, play.score);
    std::printf("robot,0,%d,0,0,0,0,0,0,%s\n", mission, playList.c_str());
}
