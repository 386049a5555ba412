// The player's rifles, rifle pieces and bullets. The tables without "Hunter" are for weapons with parts and
// for roles, which the hunt doesn't use.
#pragma once

#include "game/data/SqlData.h"

namespace game {

struct HunterPlayerWeaponData : SqlData {
    int32_t WeaponID = 0;
    int32_t Level = 0;

    bool IsSound() const { return Level >= 0; }
    static std::vector<HunterPlayerWeaponData> DefineDefault();
    REFLECT(HunterPlayerWeaponData, SqlData, WeaponID, Level)
};

// How many pieces of a rifle the player has.
struct HunterPlayerWeaponDebrisData : SqlData {
    int32_t DebrisID = 0; // the rifle
    int32_t Count = 0;

    static std::vector<HunterPlayerWeaponDebrisData> DefineDefault();
    REFLECT(HunterPlayerWeaponDebrisData, SqlData, DebrisID, Count)
};

struct HunterPlayerBulletData : SqlData {
    int32_t BulletID = 0;
    int32_t ReleaseNum = 0; // the player's bullets of this kind
    int32_t NumType = 0;    // 1: unlimited; 2: each hunt uses one up
    int32_t isLock = 0;

    static std::vector<HunterPlayerBulletData> DefineDefault();
    REFLECT(HunterPlayerBulletData, SqlData, BulletID, ReleaseNum, NumType, isLock)
};

struct PlayerWeaponData : SqlData {
    int32_t weaponID = 0;

    REFLECT(PlayerWeaponData, SqlData, weaponID)
};

struct PlayerWeaponPartData : SqlData {
    int32_t weaponID = 0;
    int32_t partType = 0; // WeaponPartName
    int32_t level = 0;
    DateTime levelUpTime; // end of a running level-up; year 1 = none

    static std::vector<PlayerWeaponPartData> DefineDefault();
    REFLECT(PlayerWeaponPartData, SqlData, weaponID, partType, level, levelUpTime)
};

struct RoleSuit : SqlData {
    int32_t RoleID = 0;
    int32_t RoleState = 0;
    int32_t GVERoleState = 0;
    bool Equiped = false;
    bool GVEEquiped = false;
    int32_t GveLevel = 0;
    int64_t RoleGold = 0;

    REFLECT(RoleSuit, SqlData, RoleID, RoleState, GVERoleState, Equiped, GVEEquiped, GveLevel, RoleGold)
};

} // namespace game
