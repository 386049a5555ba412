// Script step that plays the whole proving mission, from the arrival to the reward:
//
//     mission TIMES   plays it TIMES times in a row, and logs the memory in use after each time
//
// The step shoots at whatever the node asks for, and restarts the node when the hunter dies.
#include <malloc.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/World.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/scenery/AnimatorObject.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/WinName.h"
#include "game/gun/Role.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/ui/windows/UIController.h"
#include "game/world/ChapterController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "tools/src/shared/RealGame.h"
#include "tools/src/shared/proving/Range.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {

namespace {

// Returns the next target: a can, else an enemy, else a deer, whose death scares away all others. Null if
// none is left.
Ref<Transform> NextTarget() {
    if (Ref<Can> can = FindFirst<Can>()) return can->transform;
    const auto* roster = MissionBattle::Instance().animals;
    Ref<AIBase> bestTarget;
    const auto isEnemy = [](const AIBase& creature) {
        return creature.AiInfo.camp == AIType::Enemy && creature.AiInfo.PathName.empty();
    };
    // Returns whether to shoot `a` before `b`. Enemies come before deer, and enemies who attack at close
    // range before other enemies.
    const auto isPreferred = [&](const AIBase& a, const AIBase& b) {
        return isEnemy(a) != isEnemy(b) ? isEnemy(a) : a.AiInfo.isMeleeAttacker && !b.AiInfo.isMeleeAttacker;
    };
    for (const Ref<AIBase>& creature : roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>())
        if (creature && creature->view() && !creature->isDead() &&
            (isEnemy(*creature) || !creature->AiInfo.PathName.empty()))
            if (!bestTarget || isPreferred(*creature, *bestTarget)) bestTarget = creature;
    if (!bestTarget) return nullptr;
    return bestTarget->view()->ChestPoint ? Ref<Transform>(bestTarget->view()->ChestPoint)
                                          : Ref(bestTarget->view()->transform);
}

bool HasBattleTask() {
    return MissionBattle::Instance().CurBattleTaskInfo() != nullptr;
}

Routine ShootOrRestart(const Script::Step& step) {
    constexpr int kSniperRifleID = 130101, kFirstNodeWithPeople = 3;
    const Ref<Role> hunter = Player::player->role;
    if (!hunter || !hunter->gun) co_return;
    if (hunter->ContainBuff(BuffID::Death)) {
        MissionBattle::Instance().Restart();
        co_await Script::KeepTrying(step, [] { return HasBattleTask() ? "" : "the node doesn't restart"; });
        co_return;
    }
    WeaponInfo* rifle = CultivateSystem::Instance().weaponSystem->GetWeapon(kSniperRifleID);
    if (MissionBattle::Instance().Node()->nodeID >= kFirstNodeWithPeople &&
        &hunter->gun->WeaponInfo != rifle && rifle)
        hunter->ChangeToWeapon(*rifle);
    if (const Ref<Transform> target = NextTarget()) co_await FireAt(step, target);
}

Routine PlayMission(const Script::Step& step) {
    MissionBattle& battle = MissionBattle::Instance();
    co_await EndBattleAndTutorial(step);
    Mission* mission = ChapterController::Instance().FindMission(kProvingMissionID);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    battle.EnterBattle(*mission);
    co_await Script::KeepTrying(step, [&battle] { return battle.Node() ? "" : "the ground isn't loaded"; });
    constexpr double kMaxSeconds = 600; // seconds for the whole mission
    const double startTime = Time::realTime;
    while (battle.Level() && !UIController::Instance().Get(WinName::MainResultAdsPop)->isVisiable()) {
        if (Time::realTime - startTime > kMaxSeconds)
            throw ScriptError(step.where + ": the mission doesn't end");
        if (!HasBattleTask())
            EventCenter::Dispatch(ConstKey::Event_CGSkip);
        else if (!FindFirst<AnimatorObject>())
            co_await ShootOrRestart(step);
        co_await RealSeconds(0.3f);
    }
    UIController::Instance().CloseWin(WinName::MainResultAdsPop);
    co_await Script::KeepTrying(step, [&battle] {
        return !battle.Level() && RealGame::IsAtRest() ? "" : "the main screen doesn't open";
    });
}

Routine PlayMissionRepeatedly(Program&, const Script::Step& step) {
    for (int repetition = 1; repetition <= static_cast<int>(step.numbers[0]); ++repetition) {
        co_await PlayMission(step);
        malloc_trim(0);
        constexpr double kMegabyte = 1 << 20;
        Log::Info(FormatText("mission {0}: {1} MB in use, {2} objects", repetition,
                             static_cast<int>(static_cast<double>(mallinfo2().uordblks) / kMegabyte),
                             World::Current().FindAll<Transform>(true).size()));
    }
}

[[maybe_unused]] const bool isMissionStepRegistered = Script::Register("mission", 1, PlayMissionRepeatedly);

} // namespace

} // namespace proving
