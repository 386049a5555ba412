// The enumerations in level files. The files store their numbers: never change them.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(SceneAtmosphere, Morn, Dusk, Night, Noon, Mist, Rain, Snowfall, Clearing)
REFLECT_ENUM(NodeType, Normal, Animator, End)
REFLECT_ENUM(BGMusic, None, jizhan1, jizhan2, xuanyi1, xuanyi2)
REFLECT_ENUM(EnvironmentMusic, None, haibian, jiedao, jiedaojiaotan, Banquet, yewan)
REFLECT_ENUM(PlayerModel, DefaultRole)
REFLECT_ENUM(PlayerEnterAnim, None, Run, Jump, WallEnter, Rope, CrawlEnter)
// Steps of a node's set-up, as bit flags.
REFLECT_ENUM(NodeQueue, InitNPC = 2, PlayCG = 4, CameraMove = 8, InitPlayer = 16, PlayEnterAnim = 32,
             OpenTaskUI = 64, TakeWeapon = 128, PlayerMove = 256, OpenHUDUI = 512, InitNpcDelay = 1024,
             PlayQTE = 2048, InitGlobalNpc = 4096)
REFLECT_ENUM(E_BattleStartTimelineName, Null, TestRoleTimeling)
REFLECT_ENUM(PlayerMoveAnim, Run, Walk, Idle)
REFLECT_ENUM(MoveEase, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
             OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo,
             OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack,
             OutBack, InOutBack, InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash,
             Reserved1, Reserved2)
REFLECT_ENUM(TaskID, KillSpecialNpc, KillAllEnemy, KillKeyAI, KillSomeKeyAI, KillNumberEnemy, FriendDie,
             KeyAIFleeSuccess, PlayerDead, HeadKillSomeBody, BodyKillSomeBody, LimbsKillSomeBody,
             PropKillSomeBody, SmashNSceneProp, NoUseEagleEye, NTimeVictory, NAmmoVictory,
             NoAlertEnemyVictory, KillNSomeBodyVictory, UseCompositeBowVictory, UseHandCrossbowVictory,
             UseHiddenVictory, LevelComplete, BombExplode, NTimeSkip, HeadShotNEnemy, FriendDieDelay,
             BreakNSceneProp, QTESucceed, QTEFail, DontKillAnyone, NonTargetNPCDeath, KeyAIDie, EventSuccess,
             OnceKillKeyAI, BombKill, liveSpecialNpc, liveSpecialCampNpc, ChainKill, HideKill)
REFLECT_ENUM(TaskType, Main, Branch)
REFLECT_ENUM(AIType, Enemy, Friend, Neutral, Player)
REFLECT_ENUM(CampIndex, A = 2, B = 4, C = 8, D = 16)
REFLECT_ENUM(AISubType, NoneAI = 0, NormalAttacker = 6, UAV = 8, Killer = 11, Car = 13, PVPAttacker = 22,
             HostageTaker = 31, Hijackee, Boat = 35, PassengerAttacker, AIHelicopter = 38, Bomberman = 42,
             IndiaMoto = 45, Tank = 51, Jetski = 56, Airliner, Train, AnimationContainer,
             WarPlaneAnimationContainer, Missile, Shark, HeilicopterAnimationContainer, FireBottleMan,
             JoshuaBoss)
REFLECT_ENUM(GrenadeName, SmokeGrenade, FlashGrenade, Grenades, RPG, Tank)
REFLECT_ENUM(NodeHandle, New, Delete, Stay, Modify)
REFLECT_ENUM(EventType, PlayAnim, NPCInteract, DOAction, SendEvent, SwtchBehavior, ChangePatrolAnim,
             ChangeIdleAnim, CarDrifting, TakeOutWeapon, HelicoptersUp, HelicoptersDown, CarChangeSpeed,
             DiscardItemsInHand, EventSuccess, TriggerDieWay, OutDieWay)
REFLECT_ENUM(NPCInteractType, Self, Opposite, Together)
REFLECT_ENUM(PointEventEnum, E1, E2, E3)
REFLECT_ENUM(ActionName, DetonateBombs, UnLoadNPC, LoadNPC, TakeBox, DropBox, Dispear, AITurnAround, SwitchBT,
             LetAIPlayAnimation, SwitchAIState, WaitingInteract, SendBox, SetIsDefined, EvacuateSuccess,
             DropHandGoods, Warning, CompleteInteract, UnloadDriver, KillNPC, NPCUseSkill, StopMove, Jump,
             AllNPCWarning, AppointedAIEvacuateSuccess, WaitingAiToDie, DropC4Bomb, AIPhotograph,
             AllNotEnemyNPCWarning, ParagliderStartJump, ZiplineStartJump, ZiplineFall, AIThrowGrenades,
             AIFireRPG, GenerateSceneProp, StartPipelineGlide, PipelineGlideFall, TankShowRedBox, TankAttack,
             PlayTankFireEffects, ThrowFireBottle, SharkAttack)

// Reduces the atmosphere to morning, dusk or night, for code that only distinguishes these.
constexpr SceneAtmosphere BasicAtmosphere(SceneAtmosphere atmosphere) {
    return atmosphere == SceneAtmosphere::Dusk || atmosphere == SceneAtmosphere::Night
               ? atmosphere
               : SceneAtmosphere::Morn;
}

} // namespace game
