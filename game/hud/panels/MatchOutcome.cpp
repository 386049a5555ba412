#include "game/hud/panels/MatchOutcome.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/HuntingTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"

namespace game {

MatchOutcome MatchOutcome::Decide(const HuntingGround& ground, const HunterPlayerLevelScoreData* record,
                                  Hunter hunter, int draw) {
    if (!record) return {0, draw > 80};
    // The chance falls for players who win often, but not below the ground's minimum.
    float streak = record->WinRate * static_cast<float>(record->WinningStreak) /
                   static_cast<float>(std::max(1, ground.winRateN));
    float chance = std::max(1 - ground.winRateM, ground.winRateM - streak);
    // 0 or less if the rifle is too weak for the ground.
    int strength = (hunter.damage - ground.power) / 1000 + 1;
    float player = (hunter.playerWin + 1) * (chance * static_cast<float>(strength));
    return {static_cast<int>(std::lrint(record->ScoreRate)), 100 * player < static_cast<float>(draw)};
}

MatchOutcome MatchOutcome::GetAI(const HuntingGround& ground, int mission) {
    int draw = Random::IntInclusive(1, 100);
    auto record =
        Table<HunterPlayerLevelScoreData>().Where([=](const auto& row) { return row.MissionID == mission; });
    const CultivateSystem& owned = CultivateSystem::Instance();
    const HunterBulletInfo* bullet = owned.hunterBulletSystem->currentBullet;
    const HunterWeaponInfo* rifle = owned.hunterWeaponSystem->currentWeapon;
    Hunter hunter{bullet ? bullet->hunterBullet->playerWin : 0,
                  rifle && rifle->HunterWeaponUpgrade ? rifle->HunterWeaponUpgrade->damage : 0};
    MatchOutcome outcome = Decide(ground, record.get(), hunter, draw);
    GameDebug::Log("GetAI", "mission", mission, "draw", draw, "damage", hunter.damage, "bullet",
                   hunter.playerWin, "score", outcome.score, "robot wins", outcome.robotWins);
    return outcome;
}

} // namespace game
