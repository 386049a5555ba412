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
void ConvertLevelsToVersion110() {
    constexpr int kLastUnchangedLevel = 5;
    for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList()) {
        if (rifle->Level <= kLastUnchangedLevel) continue;
        rifle->Level += rifle->Level - kLastUnchangedLevel;
        Table<HunterPlayerWeaponData>().Update(rifle);
    }
}

// In version 1.2.0 two rifles start stronger and have more, smaller levels. Converts their levels to the
// first one that is at least as strong as before. `kOldPowersByRifle` holds the old strength of each level.
void ConvertLevelsToVersion120() {
    const std::map<int, std::array<int, 13>> kOldPowersByRifle = {
        {659901, {1640, 1800, 1970, 2130, 2300, 2385, 2470, 2550, 2630, 2710, 2790, 2875, 2960}},
        {659902, {1890, 2060, 2240, 2440, 2610, 2700, 2790, 2885, 2980, 3075, 3170, 3260, 3350}}};
    for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList()) {
        const auto oldPowers = kOldPowersByRifle.find(rifle->WeaponID);
        if (oldPowers == kOldPowersByRifle.end() || rifle->Level < 1) continue;
        const int oldPower = oldPowers->second[static_cast<size_t>(std::min(rifle->Level, 13) - 1)];
        int newLevel = 0, highestLevel = 1;
        for (const auto& upgrade : Table<HunterWeaponUpgrade>().tableList()) {
            if (upgrade->weaponId != rifle->WeaponID || upgrade->level < 1) continue;
            highestLevel = std::max(highestLevel, upgrade->level);
            if (upgrade->power >= oldPower && (newLevel == 0 || upgrade->level < newLevel))
                newLevel = upgrade->level;
        }
        rifle->Level = newLevel ? newLevel : highestLevel;
        Table<HunterPlayerWeaponData>().Update(rifle);
    }
}

// Limits each ground's score to its maximum, which may be lower now. Otherwise its card would read "150/90".
// The player's total score doesn't change.
void LimitGroundScores() {
    for (const auto& groundScore : Table<HunterPlayerChapterData>().tableList()) {
        auto ground = Row<HuntingGround>(groundScore->ChapterID);
        if (!ground || groundScore->Score <= ground->MaxScore) continue;
        groundScore->Score = ground->MaxScore;
        Table<HunterPlayerChapterData>().Update(groundScore);
    }
}

} // namespace

void ConvertOlderProfile(int profileVersion) {
    constexpr int kVersion110 = 110, kVersion120 = 120; // as in `UserVersion`
    LimitGroundScores();
    // The rifles must be converted only once. `profileVersion` alone doesn't tell whether they were, because
    // the player may have gone back to an older version since. But only version 1.2.0 and later ones add a
    // row for the fourth ground, and older ones keep it.
    const auto fourthGroundRow =
        Table<HunterPlayerChapterData>().Where([](const auto& row) { return row.ChapterID == 4; });
    if (profileVersion >= kVersion120 || fourthGroundRow) return;
    if (profileVersion < kVersion110) ConvertLevelsToVersion110();
    ConvertLevelsToVersion120();
}

} // namespace game
