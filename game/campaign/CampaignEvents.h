// Events that only campaign battles raise or listen to.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "game/core/GameEvent.h"

namespace game {

class AIBase;
class GameTaskItem;
class IArrow;
class IAttackObject;
class IHitObject;
class IRole;
class NodeInfo;
class PropsModel;
enum class AIEventName : int32_t;
enum class HitMaterial : int32_t;

namespace ConstKey {

// ---- A battle and its nodes ----
// Passes the node that begins.
inline constexpr EventName<std::shared_ptr<const NodeInfo>> Event_ChangeCurrentEvent{"OnChangeCurrentEvent"};
inline constexpr EventName<> StartTask{"StartTask"};
inline constexpr EventName<> BranchTaskChanged{"BranchTaskChanged"};
inline constexpr EventName<> TaskKillSomeKeyAIChanged{"BranchTaskChanged"}; // the same event
inline constexpr EventName<Ref<GameTaskItem>> BranchTaskComplete{"BranchTaskComplete"};
inline constexpr EventName<> Event_Start_BT{"Event_Start_BT"};

// ---- People and animals ----
inline constexpr EventName<Ref<IHitObject>, Ref<AIBase>> Event_AiHurt{"OnAiHurt"};
inline constexpr EventName<Ref<IHitObject>, Ref<AIBase>, Ref<IAttackObject>> Event_AiBeHurt{"OnAiBeHurt"};
inline constexpr EventName<Ref<AIBase>, Ref<AIBase>, AIEventName> Event_AI_Interaction{
    "Event_AI_Interaction"};
inline constexpr EventName<> Event_FireAI{"Event_FireAI"};
inline constexpr EventName<> Event_AI_ChainKill{"Event_AI_ChainKill"};
inline constexpr EventName<> Event_AI_HideKill{"Event_AI_HideKill"};
inline constexpr EventName<> Newbie_HeadShot{"Newbie_HeadShot"};

// ---- The hunter ----
inline constexpr EventName<Ref<AIBase>> Event_PlayerDie{"OnPlayerDie"};
inline constexpr EventName<Ref<IRole>, Ref<IRole>, HitMaterial, Ref<IArrow>> Event_PVP_OnRoleDie{
    "Event_PVP_OnRoleDie"};
inline constexpr EventName<Ref<IRole>> Event_PVP_OnRoleRebirth{"Event_PVP_OnRoleRebirth"};
inline constexpr EventName<> Event_PopDeclarationOfDeath{"Event_PopDeclarationOfDeath"};

// ---- Shots, the drone and the falcon ----
inline constexpr EventName<> Event_PlayerShot{"Event_PlayerShot"};
inline constexpr EventName<> Event_PlayerAttackFriend{"Event_PlayerAttackFriend"};
inline constexpr EventName<> Event_LastBullt{"Event_LastBullt"};
inline constexpr EventName<> LastArrow{"LastArrow"};
inline constexpr EventName<> Event_ArrowHitSomeThing{"OnHitSomething"};
inline constexpr EventName<> Event_UAVFly{"Event_UAVFly"};
inline constexpr EventName<> Event_UAVFlyEnd{"Event_UAVFlyEnd"};
inline constexpr EventName<> Event_FalconProtection{"Event_FalconProtection"};

// ---- Aiming ----
inline constexpr EventName<Ref<IHitObject>, float> OnRoleTargetChanged{"OnRoleTargetChanged"};
inline constexpr EventName<Ref<SceneObject>> Event_FindRole{"Event_FindRole"};
inline constexpr EventName<int> Event_MagnificationChange{"Event_MagnificationChange"};
inline constexpr EventName<> Event_RestSniperGunSlider{"Event_RestSniperGunSlider"};

// ---- Props and cut scenes ----
inline constexpr EventName<std::string, Ref<PropsModel>> Event_PropsEvent{"Event_PropsEvent"};
inline constexpr EventName<Ref<PropsModel>> Event_PropsCreat{"Event_PropsCreat"};
inline constexpr EventName<std::string> Event_NodeAnimator{"Event_NodeAnimator"};
inline constexpr EventName<std::string> Event_NodeAnimatorFinish{"Event_NodeAnimatorFinish"};
inline constexpr EventName<> Event_CGSkip{"Event_CGSkip"};

} // namespace ConstKey
} // namespace game
