// Events about animals, the hunter's buffs, and chapters and missions.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/GameEvent.h"

namespace game {

class AIBase;
class Buff;
class IHitObject;
struct KillWayInfo;
class Mission;
class PlayMode;
enum class AIState : int32_t;
enum class ModeType : int32_t;

namespace ConstKey {

// ---- Animals ----
// An animal or a person has died: who; the part that was hit, or null; the bonuses for special kills.
inline constexpr EventName<Ref<AIBase>, Ref<IHitObject>, std::vector<KillWayInfo>> Event_AiDead{"OnAiDead"};
// The animal, its new state, its old state.
inline constexpr EventName<Ref<AIBase>, AIState, AIState> Event_Ai_Change_Station{"AiChangeStation"};
// The animal has died or is being removed.
inline constexpr EventName<Ref<AIBase>> Event_Ai_Remove_Icon{"AiRemoveIcon"};

// ---- The hunter's buffs ----
inline constexpr EventName<Ref<Buff>> Event_AddBuff{"OnPlayerAddBuff"};
inline constexpr EventName<Ref<Buff>> Event_RemoveBuff{"OnPlayerRemoveBuff"};

// ---- Chapters and missions; nothing in the game listens to these ----
// The player has selected another chapter.
inline constexpr EventName<> Event_EnterLevelSelect{"Event_EnterLevelSelect"};
// All missions of a mode were completed at once.
inline constexpr EventName<> Event_RefreshLevelSelect{"Event_RefreshLevelSelect"};
// The player has selected this mission; null if the mode has none.
inline constexpr EventName<Ref<Mission>> Event_OnSelectLevel{"Event_OnSelectLevel"};
inline constexpr EventName<Ref<PlayMode>> Event_OnSelectMode{"Event_OnSelectMode"};
// The selected chapter is complete, so the next one was selected, if there is one. The number is the index of
// the chapter that is selected now, minus 1.
inline constexpr EventName<int> Event_OnChapterComplete{"Event_OnChapterComplete"};
// Both are raised when a mission is completed for the first time.
inline constexpr EventName<> Event_MissionComplete{"Event_MissionComplete"};
inline constexpr EventName<ModeType> Newbie_PassMission{"Newbie_PassMission"};

} // namespace ConstKey
} // namespace game
