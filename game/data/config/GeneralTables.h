// Tables for the whole game, such as constants, player levels, portraits and kinds of kills.
#pragma once

#include "game/data/SqlData.h"

namespace game {

// What happens when a character gets a buff that it already has.
REFLECT_ENUM(BuffType, Ignore = 0, Restart = 1, AdditionIgnore = 2, AdditionRestart = 3)

// Groups of constants, looked up by `ID`. The code that reads a value defines its meaning.
struct Constant : SqlData {
    SqlText value1, value2, value3, value4, value5, value6, value7, value8, value9, value10, value11;

    REFLECT(Constant, SqlData, value1, value2, value3, value4, value5, value6, value7, value8, value9,
            value10, value11)
};

// Maximum values of a weapon type.
struct Attribute : SqlData {
    int32_t weaponType = 0;
    float max_shotInterval = 0, max_reloadTime = 0;
    int32_t max_damage = 0, max_range = 0;
    float max_stability = 0, max_fullBowTime = 0;
    int32_t max_arrowSpeed = 0, max_maxArrow = 0;
    float max_reactionTime = 0;

    REFLECT(Attribute, SqlData, weaponType, max_shotInterval, max_reloadTime, max_damage, max_range,
            max_stability, max_fullBowTime, max_arrowSpeed, max_maxArrow, max_reactionTime)
};

struct LevelData : SqlData {
    int32_t level = 0, maxExp = 0;

    LevelData operator*(float factor) const; // multiplies `maxExp`
    REFLECT(LevelData, SqlData, level, maxExp)
};

// The experience that each player level needs. The last row also applies to all higher levels.
struct RoleLevelData : SqlData {
    int32_t level = 0;
    int32_t exp = 0; // needed to complete the level
    int32_t reward = 0, genius = 0;

    REFLECT(RoleLevelData, SqlData, level, exp, reward, genius)
};

// The first row is the player's role.
struct RoleData : SqlData {
    int32_t roleID = 0;
    SqlText prefabPath;

    REFLECT(RoleData, SqlData, roleID, prefabPath)
};

// A buff: a timed state of a character, looked up by its name.
struct BuffData : SqlData {
    SqlText buffID; // name of a BuffID
    int32_t name = 0;
    int32_t type = 0;        // BuffType
    float duation = 0;       // seconds; 0 = unlimited
    int32_t maxLayCount = 0; // how often it can be stacked

    // Returns the data of a buff that has no row of its own.
    static BuffData GetDefault(std::string_view buffID, float duration, BuffType type, int maxLayCount);

    REFLECT(BuffData, SqlData, buffID, name, type, duation, maxLayCount)
};

// Skills with a cooldown. There is only one, the eagle eye, in row 1. The hunt doesn't have it.
struct skill : SqlData {
    float CD = 0; // seconds until it can be used again

    REFLECT(skill, SqlData, CD)
};

// Talents.
struct Genius : SqlData {
    SqlText name, info, pic, video;
    int32_t type = 0;
    int32_t unLock = 0; // chapter that opens it
    int32_t cost = 0;
    SqlText parameter;

    REFLECT(Genius, SqlData, name, info, pic, video, type, unLock, cost, parameter)
};

// Documents that players find in the chapters of the campaign. The chapters are numbered without gaps.
struct FileData : SqlData {
    int32_t chapter = 0, order = 0;
    int32_t unLock = 0; // stars needed
    int32_t awardType = 0;
    int64_t awardNum = 0;
    SqlText name, info, pic;

    REFLECT(FileData, SqlData, chapter, order, unLock, awardType, awardNum, name, info, pic)
};

// `ID` is a KillWay.
struct KillWayData : SqlData {
    SqlText name;
    int32_t bonus = 0; // added to the score
    int32_t order = 0;

    REFLECT(KillWayData, SqlData, name, bonus, order)
};

// Portraits that players can choose.
struct PortraitData : SqlData {
    SqlText name;
    SqlText icon; // the picture's name; profiles store this, not the ID
    SqlText describe;
    int32_t season = 0, rank = 0;
    bool isFree = false; // all players own it
    int32_t cup = 0;
    bool isRandom = false;
    int32_t damage = 0;
    bool isVIP = false; // only for members

    REFLECT(PortraitData, SqlData, name, icon, describe, season, rank, isFree, cup, isRandom, damage, isVIP)
};

} // namespace game
