#include "game/duel/match/HuntMatch.h"

#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "engine/base/Log.h"
#include "game/battle/BattleAICtrl.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntUICtrl.h"
#include "game/battle/BattlePlayerCtrl.h"
#include "game/battle/BattleTimerCtrl.h"
#include "game/battle/ExtraControllers.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/duel/match/BattleHuntTaskCtrl.h"
#include "game/duel/robot/BattleHuntRecoder.h"
#include "game/duel/steps/Steps.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/resources/bundles/ResMgr.h"
#include "game/time/Timer.h"

namespace game {

// Returns the names of the additional controllers that a level needs. The game's own levels need none.
static std::vector<const char*> ExtraControllerNames(const LevelInfo& level) {
    std::vector<const char*> controllerNames;
    const auto sendsDeathEvent = [](const GameData::AIItem& each) { return each.isDieSendEvent; };
    if (std::ranges::any_of(level.nodeInfos, [&](const NodeInfo& node) {
            return std::ranges::any_of(node.aiInfo.aiItems, sendsDeathEvent);
        }))
        controllerNames.push_back("DeathEvents");
    if (!level.AtmosphereAiInfo.aiItems.empty()) controllerNames.push_back("Atmosphere");
    return controllerNames;
}

HuntMatch::HuntMatch(BattleHuntController& hunt, std::shared_ptr<const LevelInfo> level)
    // New players shoot first, whatever the dice of an earlier match said.
    : CurLevelInfo(std::move(level)), IsPlayerFirst(IsTutorial() || hunt.IsPlayerRound),
      huntController_(hunt) {
    // The battle calls its controllers in this order.
    huntController_.Append(std::make_unique<BattleAICtrl>());
    huntController_.Append(std::make_unique<BattlePlayerCtrl>());
    huntController_.Append(std::make_unique<BattleHuntUICtrl>());
    huntController_.Append(std::make_unique<BattleTimerCtrl>());
    huntController_.Append(std::make_unique<BattleEffectCtrl>());
    huntController_.Append(std::make_unique<BattleHuntRecoder>());
    for (const char* name : ExtraControllerNames(*CurLevelInfo))
        if (auto controller = ExtraControllers::Make(name, *CurLevelInfo))
            huntController_.Append(std::move(controller));
    huntController_.BattlePrepare(*CurLevelInfo);
}

HuntMatch::~HuntMatch() {
    for (RoutineHandle& routine : routines_) routine.Stop();
    TaskCtrl.reset();
    huntController_.BattleControllerBase::Clear();
}

RoutineHandle HuntMatch::Run(Routine routine) {
    std::erase_if(routines_, [](const RoutineHandle& each) { return !each.Running(); });
    RoutineHandle handle = StartOnRoot(std::move(routine));
    routines_.push_back(handle);
    return handle;
}

void HuntMatch::EquipRobot() {
    const auto& rifles = Rifles();
    const auto& bullets = Bullets();
    const bool isTutorial = IsTutorial();
    auto firstRecordedTurn = huntController_.AiDatas.find(0);
    const bool hasRecording = !isTutorial && firstRecordedTurn != huntController_.AiDatas.end();
    const int weaponID = hasRecording ? firstRecordedTurn->second.WeaponID : 0;
    const int bulletID = hasRecording ? firstRecordedTurn->second.BulletID : 0;
    AIWeapon = rifles.GetWeapon(weaponID);
    AiBullet = bullets.GetBullet(bulletID);
    if (!AIWeapon) {
        if (!isTutorial)
            GameDebug::Log(FormatText("BR----Cant Get AI Weapon={0} Use Default Weapon 619901", weaponID));
        AIWeapon = rifles.GetWeapon(HunterWeaponSystem::kBaseRifle);
    }
    if (!AiBullet) {
        if (!isTutorial)
            GameDebug::Log(FormatText("BR----Cant Get AI Weapon={0} Use Default Weapon 220101", bulletID));
        AiBullet = bullets.GetBullet(HunterBulletSystem::kBaseBullet);
    }
}

void HuntMatch::RestartGame() {
    ResMgr::Instance().aiTransformCache.clear();
    AssetKit::ResMgr::Instance().UnloadAssets();
    EventCenter::Dispatch(ConstKey::Event_GameRestart);
    huntController_.CurNodeIndex = 0;
    huntController_.RoleAiScores.clear();
    huntController_.BattleRoundEndAnimPlayEndCount = 0;
    EquipRobot();
    for (const char* soundPath : {"Audio/penxue1", "Audio/penxue2"})
        hitSounds_.push_back(AssetKit::ResMgr::Instance().LoadAssets<SoundClip>(soundPath));
    huntController_.TellAll(&IBattleCtrl::OnRestart, *CurLevelInfo);
    BattleController::Instance().GameStation = GameStation::Battle;

    huntController_.IsPlayerRound = IsPlayerFirst;
    TaskCtrl = std::make_unique<BattleHuntTaskCtrl>(*this, IsPlayerFirst);
    TaskCtrl->Begain();
    OnNextEvent(nullptr, CurLevelInfo->nodeInfos.front());
    AudioManager::Instance().Play(EAudioChannel::Music, EAudioLayer::BGM, "BGM_Battle2", true);
}

// ---- The turns ----

void HuntMatch::OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) {
    huntController_.player->SwitchCanBeControl(false);
    huntController_.TellAll(&IBattleCtrl::OnNextEvent, previousNode, node);
    if (previousNode && previousNode != &node) ++huntController_.CurNodeIndex;
    const E_RunPlace turnPosition = !previousNode           ? E_RunPlace::Normal
                                    : previousNode == &node ? E_RunPlace::RoleSwitch
                                                            : E_RunPlace::NodeStart;
    turnSetupRoutine_ = Run(RunActionQueue(node, turnPosition));
}

namespace {

// Logs an error if a step takes too long. Not used for the tutorial's pages, which players may read slowly.
Routine LogIfStuck(const char* stepName) {
    constexpr float kTimeout = 10;
    co_await RealSeconds(kTimeout);
    Log::Error(FormatText("the hunt still waits for its step {0}", stepName));
}

} // namespace

Routine HuntMatch::RunActionQueue(const NodeInfo& node, E_RunPlace turnPosition) {
    GameDebug::Log(FormatText("RunActionQueue-- {0} {1} {2}", turnPosition, huntController_.CurNodeIndex,
                              huntController_.IsPlayerRound));
    const bool isTutorial = IsTutorial();
    for (const auto& [name, step] : kHuntSteps) {
        GameDebug::Log(FormatText("RunActionQueue {0}", name));
        // A routine of its own, so that the turn goes on if a step fails.
        RoutineHandle stepRoutine = Run(step(*this, node, turnPosition));
        RoutineHandle watchdog;
        if (step != HuntProcessEnterUI || !isTutorial) watchdog = Run(LogIfStuck(name));
        co_await stepRoutine;
        watchdog.Stop();
        co_await NextFrame();
    }
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundSwitch, false);
    huntController_.clock->timeClock->Restart();
    if (!isTutorial)
        huntController_.GetCtrl<BattleHuntRecoder>()->OnBattleStart(huntController_.IsPlayerRound, node);
    huntController_.player->SwitchCanBeControl(huntController_.IsPlayerRound);
}

} // namespace game
