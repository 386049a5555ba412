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

// Above the fifth level one more stands between each two.
void KeepStrengthOfRifles() {
    constexpr int kSame = 5;
    for (const auto& rifle : Table<HunterPlayerWeaponData>().tableList()) {
        if (rifle->Level <= kSame) continue;
        rifle->Level += rifle->Level - kSame;
        Table<HunterPlayerWeaponData>().Update(rifle);
    }
}

// Two rifles begin stronger and rise in more and smaller steps: each gets the first level at which it is no
// weaker than it was.
void KeepPowerOfRifles() {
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

// Else a ground would read "150/90". What it gave to the player's total stays there.
void FillGroundsAtMost() {
    for (const auto& score : Table<HunterPlayerChapterData>().tableList()) {
        auto ground = Row<HuntingGround>(score->ChapterID);
        if (!ground || score->Score <= ground->MaxScore) continue;
        score->Score = ground->MaxScore;
        Table<HunterPlayerChapterData>().Update(score);
    }
}

} // namespace

void BringUpToDate(int writtenBy) {
    constexpr int kSmallerSteps = 110, kLongerCareers = 120; // versions 1.1.0 and 1.2.0
    FillGroundsAtMost();
    // An older version that plays on for a while writes its own number, but lets the fourth ground's row be.
    const auto fourth =
        Table<HunterPlayerChapterData>().Where([](const auto& row) { return row.ChapterID == 4; });
    if (writtenBy >= kLongerCareers || fourth) return;
    if (writtenBy < kSmallerSteps) KeepStrengthOfRifles();
    KeepPowerOfRifles();
}

} // namespace game
