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

MatchOutcome MatchOutcome::Decide(const HuntingGround& ground, const HunterPlayerLevelScoreData* levelRecord,
                                  Equipment equipment, int randomPercent) {
    if (!levelRecord) return {0, randomPercent > 80};
    // The chance falls for players who win often, but not below the ground's minimum.
    float streakPenalty = levelRecord->WinRate * static_cast<float>(levelRecord->WinningStreak) /
                          static_cast<float>(std::max(1, ground.winRateN));
    float baseChance = std::max(1 - ground.winRateM, ground.winRateM - streakPenalty);
    // 0 or less if the rifle is too weak for the ground.
    int rifleStrength = (equipment.damage - ground.power) / 1000 + 1;
    float playerChance = (equipment.playerWin + 1) * (baseChance * static_cast<float>(rifleStrength));
    return {static_cast<int>(std::lrint(levelRecord->ScoreRate)),
            100 * playerChance < static_cast<float>(randomPercent)};
}

MatchOutcome MatchOutcome::GetAI(const HuntingGround& ground, int missionId) {
    int randomPercent = Random::IntInclusive(1, 100);
    auto levelRecord = Table<HunterPlayerLevelScoreData>().Where(
        [=](const auto& row) { return row.MissionID == missionId; });
    const CultivateSystem& arsenal = CultivateSystem::Instance();
    const HunterBulletInfo* bullet = arsenal.hunterBulletSystem->currentBullet;
    const HunterWeaponInfo* rifle = arsenal.hunterWeaponSystem->currentWeapon;
    Equipment equipment{bullet ? bullet->hunterBullet->playerWin : 0,
                        rifle && rifle->HunterWeaponUpgrade ? rifle->HunterWeaponUpgrade->damage : 0};
    MatchOutcome outcome = Decide(ground, levelRecord.get(), equipment, randomPercent);
    GameDebug::Log("GetAI", "mission", missionId, "draw", randomPercent, "damage", equipment.damage, "bullet",
                   equipment.playerWin, "score", outcome.score, "robot wins", outcome.robotWins);
    return outcome;
}

} // namespace game
