#include "game/player/OlderProfile.h"

#include <algorithm>

#include "game/data/Rows.h"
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
    constexpr int kSmallerSteps = 110; // version 1.1.0
    if (writtenBy >= kSmallerSteps) return;
    KeepStrengthOfRifles();
    FillGroundsAtMost();
}

} // namespace game
