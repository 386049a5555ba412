#include "game/spare/player/PlayerSkill.h"

#include <algorithm>

#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/time/Clock.h"

namespace game {

REGISTER_DATA(SkillAttribute)
REGISTER_DATA(OwnSkillAttribute)

SkillBase::SkillBase(const skill& skillRow, const PlayerTimeData& savedTime)
    : skillID(static_cast<SkillName>(skillRow.ID)), resetTime(skillRow.CD), recordTime(savedTime.time) {}

float SkillBase::cd() const {
    const Clock* clock = Clock::Get(ToText(skillID));
    return clock ? static_cast<float>(std::max(clock->GetCDTime(), 0.0)) : 0;
}

void TalentSkillBase::Init(const Genius& talentRow, const PlayerTimeData* savedTime) {
    id = static_cast<TalentName>(talentRow.ID);
    name = talentRow.name;
    type = static_cast<SkillBranch>(talentRow.type);
    info = talentRow.info;
    pic = talentRow.pic;
    video = talentRow.video + ".mp4";
    skillPrice = static_cast<float>(talentRow.cost);
    unlockChapter = talentRow.unLock;
    if (savedTime) recordTime = savedTime->time;
}

PlayerSkill::PlayerSkill() {
    const std::string eagleEye = ToText(SkillName::EagleEye);
    auto row = Row<skill>(static_cast<int>(SkillName::EagleEye));
    if (!row || Clock::Get(eagleEye)) return;
    GameDebug::Log("skill CD = ", row->CD);
    Clock::AddOrUpdate(eagleEye, DateTime(), static_cast<int64_t>(row->CD)); // no cooldown at first
}

SkillBase* PlayerSkill::GetSkill(SkillName name) const {
    auto found = m_skill.find(name);
    return found == m_skill.end() ? nullptr : found->second.get();
}

bool PlayerSkill::UseSkill(SkillName name) {
    SkillBase* learnedSkill = GetSkill(name);
    return learnedSkill && learnedSkill->UseSkill();
}

} // namespace game
