// Rifles with their levels, bullets, and the catalogue of all weapons with their parts. A rifle has the same
// `ID` in `HunterWeaponData` and `WeaponData`.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// A hunting rifle.
struct HunterWeaponData : SqlData {
    float speed = 0;
    float openTime = 0;   // seconds until the scope closes by itself
    float bulletTime = 0; // slow motion divides the speed of the world by this
    float scoreAdd = 0;
    float max_speed = 0; // value of a full bar in the rifle list
    float max_openTime = 0, max_bulletTime = 0, max_scoreAdd = 0;
    int32_t power = 0;
    int32_t weaponClass = 0; // quality from 1
    int32_t maxLevel = 0;
    int32_t unlock_chapter = 0; // first ground whose chests may contain it
    int32_t chestWeight = 0;    // 0: never in a chest

    REFLECT(HunterWeaponData, SqlData, speed, openTime, bulletTime, scoreAdd, max_speed, max_openTime,
            max_bulletTime, max_scoreAdd, power, weaponClass, maxLevel, unlock_chapter, chestWeight)
};

// A rifle at a level; level 0 is the rifle not yet owned.
struct HunterWeaponUpgrade : SqlData {
    int32_t level = 0;
    int32_t gold = 0;       // price of reaching this level
    int32_t debris = 0;     // rifle pieces needed to reach it
    int32_t nextDebris = 0; // pieces that the next level needs
    int32_t power = 0, damage = 0;
    int32_t speed = 0; // metres a second
    int32_t zoom = 0, bulletTime = 0, openTime = 0, weaponId = 0;
    float scoreAdd = 0;
    int32_t weaponFOV = 0; // divides the scope's field of view; see `HuntingPath`

    REFLECT(HunterWeaponUpgrade, SqlData, level, gold, debris, nextDebris, power, damage, speed, zoom,
            bulletTime, openTime, weaponId, scoreAdd, weaponFOV)
};

struct HunterBullet : SqlData {
    SqlText BulletName, prefab, icon, bulletBox;
    int32_t bulletClass = 0; // quality from 1
    int32_t list = 0;
    int32_t bulletNum = 0; // bullets in a full magazine
    float DamageBonus = 0, killBonus = 0;
    float Penetration = 0; // metres
    int32_t GainType = 0;  // how players get it: 1 from the start, 2 for diamonds, 3 in packs
    int32_t NumType = 0;   // 1: unlimited; 2: each hunt uses one up
    SqlText QuickBuy;      // 4101_4102: packs in PurchaseItemData
    float playerWin = 0;   // raises the chance to win

    REFLECT(HunterBullet, SqlData, BulletName, prefab, icon, bulletBox, bulletClass, list, bulletNum,
            DamageBonus, killBonus, Penetration, GainType, NumType, QuickBuy, playerWin)
};

// The catalogue of all weapons, including rifles. A rifle's other values are in `HunterWeaponData` and, for
// each level, in `HunterWeaponUpgrade`.
struct WeaponData : SqlData {
    // ---- Read by the hunt ----
    SqlText name;                       // also the folder of its model
    int32_t unlock_chapter = 0;         // first ground whose chests may contain it
    int32_t type = 0;                   // WeaponType
    float shotInterval = 0;             // seconds
    float max_damage = 0, max_zoom = 0; // values of full bars in the rifle list
    SqlText icon, logName, des;

    // ---- Read only by other play modes ----
    SqlText showchapter;
    int32_t member = 0;
    int32_t iapID = 0; // product in IapData; 0: none
    float drawLength_D0 = 0, drawMaxLength = 0, drawSpeed_V = 0, drawLengthPercent = 0, abortArcheryTime = 0,
          arrowRealSpeed = 0, accumulatingTime = 0, damage = 0, range = 0, stability = 0, reloadTime = 0,
          fullBowTime = 0;
    int32_t maxArrow = 0;
    float max_height = 0, amplifierStability = 0, max_distance = 0, max_range = 0, max_stability = 0,
          max_reloadTime = 0, max_fullBowTime = 0;
    int32_t max_maxArrow = 0;
    float max_shotInterval = 0, max_amplifierStability = 0;
    int32_t arrowCountOnce = 0; // shots at once; 0 counts as 1
    float zoom = 0;
    int32_t levelBreak = 0;   // highest level of parts with `WeaponPartTypeData::isBreak`
    int32_t breakChapter = 0; // the higher, the more the levels above 6 cost
    float breakCost = 0, reactionTime = 0;
    bool isSpecialWeapon = false;
    int32_t specialWeaponSort = 0;
    int64_t score = 0;
    SqlText costType; // PurchaseType values, one for each price
    SqlText cost;

    // ---- Not read ----
    SqlText prefab;
    float deviationAngle = 0;
    int32_t weaponID = 0, nameIndex = 0, descriptionIndex = 0, order = 0, goodsID = 0;
    float ringRadius_min = 0, ringRadius_max = 0, ringRadius_k1 = 0, ringRadius_k2 = 0, angleOffect = 0,
          angleOffect_max = 0;
    int32_t timeLine = 0;
    SqlText holiday, superscript;
    DateTime buttOn, buttOff;
    int32_t randomWeapon = 0, goldRandomWeapon = 0, unlockStar = 0;
    float breachMaxDamage = 0;
    int32_t specialObtain = 0;
    bool isNotGVERandomWeapon = false, isNotPVPRandomWeapon = false;
    int32_t classType = 0;

    REFLECT(WeaponData, SqlData, prefab, deviationAngle, weaponID, name, nameIndex, descriptionIndex,
            unlock_chapter, type, order, showchapter, member, goodsID, iapID, drawLength_D0, drawMaxLength,
            drawSpeed_V, drawLengthPercent, abortArcheryTime, arrowRealSpeed, accumulatingTime, damage, range,
            stability, reloadTime, fullBowTime, maxArrow, max_height, shotInterval, amplifierStability,
            max_damage, max_distance, max_range, max_stability, max_reloadTime, max_fullBowTime, max_zoom,
            max_maxArrow, max_shotInterval, max_amplifierStability, arrowCountOnce, zoom, ringRadius_min,
            ringRadius_max, ringRadius_k1, ringRadius_k2, angleOffect, angleOffect_max, timeLine, holiday,
            superscript, buttOn, buttOff, levelBreak, breakChapter, randomWeapon, goldRandomWeapon, breakCost,
            unlockStar, reactionTime, breachMaxDamage, isSpecialWeapon, specialWeaponSort, specialObtain,
            isNotGVERandomWeapon, isNotPVPRandomWeapon, score, costType, cost, classType, icon, logName, des)
};

// A part that a weapon type has.
struct WeaponPartTypeData : SqlData {
    int32_t partID = 0; // WeaponPartName
    int32_t weaponType = 0, updateShowModel = 0;
    SqlText nameIndex;
    bool isBreak = false; // can be improved beyond level 6, up to `WeaponData::levelBreak`

    REFLECT(WeaponPartTypeData, SqlData, partID, weaponType, updateShowModel, nameIndex, isBreak)
};

// A weapon's part at a level.
struct WeaponPartData : SqlData {
    int32_t weaponID = 0, weaponType = 0;
    int32_t partID = 0; // WeaponPartName
    SqlText cost_type;  // PurchaseType values, one for each price
    SqlText cost;
    int32_t level = 0, maxLevel = 0;
    float costTime = 0; // minutes
    float damage = 0, range = 0, stability = 0, reloadTime = 0, fullBowTime = 0, zoom = 0;
    int32_t maxArrow = 0;
    float shotInterval = 0, amplifierStability = 0, truezoom = 0;

    REFLECT(WeaponPartData, SqlData, weaponID, weaponType, partID, cost_type, cost, level, maxLevel, costTime,
            damage, range, stability, reloadTime, fullBowTime, zoom, maxArrow, shotInterval,
            amplifierStability, truezoom)
};

} // namespace game
