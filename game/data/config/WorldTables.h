// Hunting grounds, animals and their routes, rivals, chapters and missions.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// Grounds are numbered from 1 in the order in which they open.
struct HuntingGround : SqlData {
    SqlText Name, GroundName, Pic, PreyPic;
    int32_t UnlockScore = 0;  // hunter score that opens it
    int32_t EntranceCost = 0; // gold
    int32_t Award = 0;
    int32_t MaxScore = 0;  // highest score that can be reached here
    int32_t GetScore = 0;  // for a win
    int32_t LoseScore = 0; // for a loss; negative
    SqlText HuntingPrey;   // 123|126: the animals here
    SqlText ConnectLevel;  // 10101|10102: missions, of which a random one is played
    int32_t Round = 0, RoundTime = 0;
    SqlText chestDrop;     // 120101_0.62|120102_0.38: chest and chance
    float winRateM = 0;    // the player's chance to win
    int32_t winRateN = 0;  // the higher it is, the less a winning streak lowers the chance
    int32_t groundFOV = 0; // multiplies the scope's field of view; see `HuntingPath`
    int32_t power = 0;     // a rifle with 1,000 more damage than this doubles the chance to win

    REFLECT(HuntingGround, SqlData, Name, GroundName, Pic, PreyPic, UnlockScore, EntranceCost, Award,
            MaxScore, GetScore, LoseScore, HuntingPrey, ConnectLevel, Round, RoundTime, chestDrop, winRateM,
            winRateN, groundFOV, power)
};

// An animal, and how shots at it are scored.
struct HuntingPrey : SqlData {
    SqlText Name, Pic, EscapePic, Mode;
    int32_t MaxScore = 0, HP = 0;
    int32_t UnitScore = 0; // precision points per ring
    int32_t UnitScoreBrain = 0;
    float BrainScore = 0;
    float HeartScore = 0; // metres from one ring to the next
    float BrainFloor = 0;
    float HeartFloor = 0; // metres within which the innermost ring is hit
    // The number of the ring that was hit is multiplied by k1, k2 or k3.
    float k1 = 0; // for hits outside lung, heart and head
    float k2 = 0; // for hits in the lung
    float k3 = 0; // for hits in the heart or head
    float AiHeartScore = 0;
    float ky = 0;       // weight of a vertical miss
    float kz = 0;       // weight of a horizontal miss
    float KillProp = 0; // minimum share of HP that a hit takes
    float AiOffset = 0;
    float FeatureDisHead = 0, FeatureDisBody = 0; // unused: a scene's `_AnimConfig` has these values
    float KillScore = 0;
    float KillScoreProp = 0; // minimum share of the kill score that remains
    float KillScoreK = 0;    // share that each earlier shot takes off

    REFLECT(HuntingPrey, SqlData, Name, Pic, EscapePic, Mode, MaxScore, HP, UnitScore, UnitScoreBrain,
            BrainScore, HeartScore, BrainFloor, HeartFloor, k1, k2, k3, AiHeartScore, ky, kz, KillProp,
            AiOffset, FeatureDisHead, FeatureDisBody, KillScore, KillScoreProp, KillScoreK)
};

// The scope's zoom and the length of a turn on a route. `ID` is the number in the route's name. The field of
// view in degrees is `fovDefault` * `groundFOV` / `weaponFOV`, but at least `fovMin` and at most `fovMax`.
struct HuntingPath : SqlData {
    float fovDefault = 0, fovMin = 0, fovMax = 0;
    int32_t PathTime = 0; // length of a turn in seconds

    REFLECT(HuntingPath, SqlData, fovDefault, fovMin, fovMax, PathTime)
};

// How an animal that plays `currentAnim` reacts to a hit. "Head" and "Tail" tell on which half it was hit.
struct HunterAnimation : SqlData {
    int32_t prey = 0; // ID in HuntingPrey
    SqlText currentAnim, hitHeadAnim1, hitTailAnim1, deathHeadAnim1, deathTailAnim1;
    // 0 = every hit plays a clip from the columns that end in 2. Otherwise, only deadly hits play a clip:
    // before this share of `currentAnim` (0 to 1) from the columns that end in 1, later from those that end
    // in 2.
    float timePercent = 0;
    SqlText hitHeadAnim2, hitTailAnim2, deathHeadAnim2, deathTailAnim2;
    float blendFrame = 0; // seconds

    REFLECT(HunterAnimation, SqlData, prey, currentAnim, hitHeadAnim1, hitTailAnim1, deathHeadAnim1,
            deathTailAnim1, timePercent, hitHeadAnim2, hitTailAnim2, deathHeadAnim2, deathTailAnim2,
            blendFrame)
};

// The rivals, and the grounds on which they may appear.
struct HuntingAi : SqlData {
    SqlText AiName;
    SqlText AiPic; // a portrait's icon
    int32_t AiScore = 0;
    int32_t AiLevel = 0; // ID in HuntingAiLevel
    int32_t WeaponId = 0;
    int32_t Ground1 = 0; // 1 = appears on the first ground
    int32_t Ground2 = 0, Ground3 = 0, Ground4 = 0, Ground5 = 0, Ground6 = 0, Ground7 = 0, Ground8 = 0,
            Ground9 = 0;

    REFLECT(HuntingAi, SqlData, AiName, AiPic, AiScore, AiLevel, WeaponId, Ground1, Ground2, Ground3, Ground4,
            Ground5, Ground6, Ground7, Ground8, Ground9)
};

// How often a rival of this level hits each ring. Only for rivals that aim by themselves, without a recorded
// turn.
struct HuntingAiLevel : SqlData {
    int32_t Weight1 = 0, Weight2 = 0, Weight3 = 0, Weight4 = 0, Weight5 = 0, Weight6 = 0, Weight7 = 0,
            Weight8 = 0, Weight9 = 0, Weight10 = 0;

    REFLECT(HuntingAiLevel, SqlData, Weight1, Weight2, Weight3, Weight4, Weight5, Weight6, Weight7, Weight8,
            Weight9, Weight10)
};

// The chapters of the campaign. The first six can be played; the seventh is only announced.
struct ChapterData : SqlData {
    SqlText name;
    int32_t type = 0, num = 0, k2 = 0, pg = 0;
    int32_t rewardMode1 = 0; // ModeType values that are open here
    int32_t rewardMode2 = 0, levelBreak = 0;

    REFLECT(ChapterData, SqlData, name, type, num, k2, pg, rewardMode1, rewardMode2, levelBreak)
};

struct MissionData : SqlData {
    // ---- Read by the hunt ----
    int32_t chapterID = 0;
    int32_t playMode = 0;  // ModeType
    int32_t missionID = 0; // its level file
    SqlText missionName;

    // ---- Read only by other play modes ----
    SqlText previousMission; // 100101_100102: must be completed first; 0 = none
    SqlText weaponType;      // SniperHunt_Rifle: allowed weapons
    // Values that the weapon must have; 0 = any.
    float fullBowTime = 0, zoom = 0;
    int32_t maxArrow = 0;
    float shotInterval = 0;
    int32_t damage = 0;
    float stability = 0;
    int32_t range = 0;
    float reloadTime = 0;
    int32_t gold = 0, exp = 0; // the reward

    // ---- Not read ----
    int32_t energyCost = 0;
    float k3 = 0;
    int32_t skipGold = 0;
    int32_t RecommandWeapon = 0; // only checked by `tools/pack`
    SqlText missionDescribe, missionTarget, missionNodeTarget, missionFailureText, missionFailureTitle;

    REFLECT(MissionData, SqlData, fullBowTime, zoom, maxArrow, shotInterval, chapterID, playMode, missionID,
            previousMission, gold, energyCost, exp, damage, stability, range, reloadTime, k3, weaponType,
            skipGold, RecommandWeapon, missionName, missionDescribe, missionTarget, missionNodeTarget,
            missionFailureText, missionFailureTitle)
};

// A character's body; `ID` is its number in the level files.
struct BotProperty : SqlData {
    float turnSpeed = 0;
    int32_t DataID = 0; // ID in AIData
    int32_t WeaponID = 0;
    SqlText weaponprefabName, Type, SubType;
    float WalkSpeed = 0, RunSpeed = 0, Damage = 0, ShotSpeed = 0, hp = 0, ReloadTime = 0;
    int32_t FixedFireCount = 0;
    float DamageReduction = 0, ExplosionDamage = 0, ExplosionRange = 0, k1 = 0, r1 = 0, r2 = 0;

    REFLECT(BotProperty, SqlData, turnSpeed, DataID, WeaponID, weaponprefabName, Type, SubType, WalkSpeed,
            RunSpeed, Damage, ShotSpeed, hp, ReloadTime, FixedFireCount, DamageReduction, ExplosionDamage,
            ExplosionRange, k1, r1, r2)
};

// A character's behaviour. Times are in seconds, angles in degrees.
struct AIData : SqlData {
    float turnSpeed = 0, scareTime = 0, checkTime = 0, warnTime = 0, aimmingMinTime = 0, aimmingMaxTime = 0,
          shootingMinTime = 0, shootingMaxTime = 0, crouchTime = 0, explorationSpeed = 0, seekEnemyTime = 0,
          vigilanceTime = 0, shootingTime = 0, viewRange = 0, viewDistance = 0, fieldOfViewAngle = 0;

    REFLECT(AIData, SqlData, turnSpeed, scareTime, checkTime, warnTime, aimmingMinTime, aimmingMaxTime,
            shootingMinTime, shootingMaxTime, crouchTime, explorationSpeed, seekEnemyTime, vigilanceTime,
            shootingTime, viewRange, viewDistance, fieldOfViewAngle)
};

// The share of the damage that a material lets through.
struct AiHurtData : SqlData {
    SqlText partical; // name of a HitMaterial
    float percent = 0;

    REFLECT(AiHurtData, SqlData, partical, percent)
};

} // namespace game
