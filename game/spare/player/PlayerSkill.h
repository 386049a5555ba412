// The player's skills beside shooting: the eagle eye, which has a cooldown, and talents, which cost skill
// points. Creating a `PlayerSkill` adds the eagle eye's cooldown to the player's save.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/DataObject.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"
#include "game/core/SkillName.h"

namespace game {

class Timer;
struct Genius;
struct PlayerTimeData;
struct skill;

REFLECT_ENUM(SkillType, BaseSkill, TalentSkill)
REFLECT_ENUM(SkillBranch, Battle = 1, Hidden, Partner)
REFLECT_ENUM(TalentName, SoundPerception = 10101, PhysicalTraining = 10104, BrokenArrow = 10106,
             HiddenEmitter = 10107, ZellikMaster = 10108, PhysicalTraining2 = 10110, BowHoldDraw = 10201,
             BowRapidFire = 10202, NanoArmor = 10203, TransactionMaster = 10204, OpticesCoating = 10206,
             HiddenHoldDraw = 10207, InvisibleArmor = 10208, TransactionMaster2 = 10210, FalconEye = 10301,
             FalconNaturalForce = 10302, FalconProtection = 10303, FalconHunting = 10304,
             MasterOfHawk = 10306, HandCrossbowsHoldDraw = 10307, InvestigateMaster = 10308,
             FalconHunting2 = 10310)

class SkillBase {
  public:
    SkillBase(const skill& skillRow, const PlayerTimeData& savedTime);
    virtual ~SkillBase() = default;

    const SkillName skillID;
    const float resetTime; // cooldown in seconds
    std::shared_ptr<Timer> duationTime;
    bool isActive = false, isGlobal = false;
    DateTime recordTime;
    float cd() const; // seconds left of the cooldown
    bool canUse() const { return isActive && cd() <= 0; }

    virtual bool UseSkill() { return true; }
    virtual void ResetSkill() {}
    virtual void Update() {}
    virtual void Stop() {}
};

class TalentSkillBase {
  public:
    virtual ~TalentSkillBase() = default;

    TalentName id{};
    std::string name, info, pic, video; // text keys, and files
    SkillBranch type{};
    int unlockChapter = 0;
    float skillPrice = 0; // in skill points
    float cd = 0, resetTime = 0;
    std::shared_ptr<Timer> duationTime;
    bool isActive = false, isGlobal = false;
    DateTime recordTime;
    bool canUse() const { return isActive && cd == 0; }

    // `savedTime` is null if the talent was never used.
    virtual void Init(const Genius& talentRow, const PlayerTimeData* savedTime);
    virtual bool UseSkill() { return true; }
    virtual void ResetSkill() {}
    virtual void Update() {}
    virtual void Stop() {}
    virtual void DiscardSkill() {}
};

class PlayerSkill {
  public:
    PlayerSkill();
    std::map<SkillName, std::unique_ptr<SkillBase>> m_skill; // skills that the player has learned
    SkillBase* GetSkill(SkillName skill) const;              // null if it isn't learned
    bool UseSkill(SkillName skill);                          // false if it isn't learned
};

// ---- Skills as they are stored in assets ----

struct SkillAttributeInfo {
    SkillName skillID{};
    std::string skillName;
    SkillType skillType{};
    SkillBranch skillBranch{};
    float CD = 0;
    std::string describe;
    int Cost = 0, useAmount = 0, ChapterID = 0;
    std::string skillIcon, value;
    REFLECT(SkillAttributeInfo, void, skillID, skillName, skillType, skillBranch, CD, describe, Cost,
            useAmount, ChapterID, skillIcon, value)
};
class SkillAttribute : public DataObject {
  public:
    std::vector<SkillAttributeInfo> skills;
    REFLECT(SkillAttribute, void, skills)
};

struct OwnSkillAttributeInfo {
    SkillName skillID{};
    SkillType skillType{};
    int useSkillPoint = 0;
    REFLECT(OwnSkillAttributeInfo, void, skillID, skillType, useSkillPoint)
};
class OwnSkillAttribute : public DataObject {
  public:
    std::vector<OwnSkillAttributeInfo> skills;
    REFLECT(OwnSkillAttribute, void, skills)
};

} // namespace game
