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
inline constexpr EventName<Ref<AIBase>, Ref<IHitObject>, std::vector<KillWayInfo>> Event_AiDead{"OnAiDead"};
// The animal, its new state, its old state.
inline constexpr EventName<Ref<AIBase>, AIState, AIState> Event_Ai_Change_Station{"AiChangeStation"};
// The animal has died or is being removed.
inline constexpr EventName<Ref<AIBase>> Event_Ai_Remove_Icon{"AiRemoveIcon"};

// ---- The hunter's buffs ----
inline constexpr EventName<Ref<Buff>> Event_AddBuff{"OnPlayerAddBuff"};
inline constexpr EventName<Ref<Buff>> Event_RemoveBuff{"OnPlayerRemoveBuff"};

// ---- Chapters and missions ----
inline constexpr EventName<> Event_EnterLevelSelect{"Event_EnterLevelSelect"};
inline constexpr EventName<> Event_RefreshLevelSelect{"Event_RefreshLevelSelect"};
inline constexpr EventName<Ref<Mission>> Event_OnSelectLevel{"Event_OnSelectLevel"};
inline constexpr EventName<Ref<PlayMode>> Event_OnSelectMode{"Event_OnSelectMode"};
inline constexpr EventName<int> Event_OnChapterComplete{"Event_OnChapterComplete"};
inline constexpr EventName<> Event_MissionComplete{"Event_MissionComplete"};
inline constexpr EventName<ModeType> Newbie_PassMission{"Newbie_PassMission"};

} // namespace ConstKey
} // namespace game
