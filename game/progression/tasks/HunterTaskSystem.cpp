#include "game/progression/tasks/HunterTaskSystem.h"

#include "game/core/StillToCome.h"
#include "game/data/Rows.h"

namespace game {

HunterTaskSystem::HunterTaskSystem() : HunterPlayerTaskDatas(Table<HunterPlayerTaskData>().tableList()) {}

// ---- What happened ----

void HunterTaskSystem::BattleRecord(bool) { StillToCome(); }
void HunterTaskSystem::KillPreyRecord(int) { StillToCome(); }
void HunterTaskSystem::SpecialKillRecord(int) { StillToCome(); }
void HunterTaskSystem::OpenChestRecord(int) { StillToCome(); }
void HunterTaskSystem::GetScoreRecord(int) { StillToCome(); }
void HunterTaskSystem::GetScoreInCharpterRecord(int, int) { StillToCome(); }
void HunterTaskSystem::WinningStreakRecord(int) { StillToCome(); }

// ---- For the task window ----

int HunterTaskSystem::GetTaskPros(const HunterPlayerTaskData&) { return StillToCome(), 0; }
bool HunterTaskSystem::GetTaskAward(int) { return StillToCome(), false; }
std::map<int, int> HunterTaskSystem::GetTaskRedPoint() const { return StillToCome(), std::map<int, int>(); }
void HunterTaskSystem::CheckShowPopup() { StillToCome(); }

} // namespace game
