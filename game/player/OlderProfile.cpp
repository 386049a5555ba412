#include "game/player/OlderProfile.h"

#include <algorithm>
#include <array>
#include <map>

#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/data/player/HuntingTables.h"

namespace game {

namespace {

// Version 1.1.0 put a new level between every two above level 5: old level 6 is now 7, and old level 7 is 9.
// Converts the levels, so that the rifles keep their strength.
void ConvertLevelsTo110() {
    constexpr int kSame = 5;
    for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList()) {
        if (rifle->Level <= kSame) continue;
        rifle->Level += rifle->Level - kSame;
        Table<HunterPlayerWeaponData>().Update(rifle);
    }
}

// In version 1.2.0 two rifles start stronger and have more, smaller levels. Converts their levels to the
// first one that is at least as strong as before. `kPower` holds the old strength of each level.
void ConvertLevelsTo120() {
    const std::map<int, std::array<int, 13>> kPower = {
        {659901, {1640, 1800, 1970, 2130, 2300, 2385, 2470, 2550, 2630, 2710, 2790, 2875, 2960}},
        {659902, {1890, 2060, 2240, 2440, 2610, 2700, 2790, 2885, 2980, 3075, 3170, 3260, 3350}}};
    for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList()) {
        const auto was = kPower.find(rifle->WeaponID);
        if (was == kPower.end() || rifle->Level < 1) continue;
        const int power = was->second[static_cast<size_t>(std::min(rifle->Level, 13) - 1)];
        int level = 0, best = 1;
        for (const auto& step : Table<HunterWeaponUpgrade>().tableList()) {
            if (step->weaponId != rifle->WeaponID || step->level < 1) continue;
            best = std::max(best, step->level);
            if (step->power >= power && (level == 0 || step->level < level)) level = step->level;
        }
        rifle->Level = level ? level : best;
        Table<HunterPlayerWeaponData>().Update(rifle);
    }
}

// Limits each ground's score to its maximum, which may be lower now. Otherwise its card would read "150/90".
// The player's total score doesn't change.
void LimitGroundScores() {
    for (const auto& score : Table<HunterPlayerChapterData>().tableList()) {
        auto ground = Row<HuntingGround>(score->ChapterID);
        if (!ground || score->Score <= ground->MaxScore) continue;
        score->Score = ground->MaxScore;
        Table<HunterPlayerChapterData>().Update(score);
    }
}

} // namespace

void ConvertOlderProfile(int writtenBy) {
    constexpr int kVersion110 = 110, kVersion120 = 120; // as in `UserVersion`
    LimitGroundScores();
    // The rifles must be converted only once. `writtenBy` alone doesn't tell whether they were, because the
    // player may have gone back to an older version since. But only version 1.2.0 and later ones add a row
    // for the fourth ground, and older ones keep it.
    const auto fourth =
        Table<HunterPlayerChapterData>().Where([](const auto& row) { return row.ChapterID == 4; });
    if (writtenBy >= kVersion120 || fourth) return;
    if (writtenBy < kVersion110) ConvertLevelsTo110();
    ConvertLevelsTo120();
}

} // namespace game
