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
    Ref<AIBase> best;
    const auto isEnemy = [](const AIBase& each) {
        return each.AiInfo.camp == AIType::Enemy && each.AiInfo.PathName.empty();
    };
    // Returns whether to shoot `a` before `b`. Enemies come before deer, and enemies who attack at close
    // range before other enemies.
    const auto isFirst = [&](const AIBase& a, const AIBase& b) {
        return isEnemy(a) != isEnemy(b) ? isEnemy(a) : a.AiInfo.isMeleeAttacker && !b.AiInfo.isMeleeAttacker;
    };
    for (const Ref<AIBase>& each : roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>())
        if (each && each->view() && !each->isDead() && (isEnemy(*each) || !each->AiInfo.PathName.empty()))
            if (!best || isFirst(*each, *best)) best = each;
    if (!best) return nullptr;
    return best->view()->ChestPoint ? Ref<Transform>(best->view()->ChestPoint) : Ref(best->view()->transform);
}

bool IsAsked() {
    return MissionBattle::Instance().CurBattleTaskInfo() != nullptr;
}

Routine ShootOnce(const Script::Step& step) {
    constexpr int kSniperRifle = 130101, kFirstNodeWithPeople = 3;
    const Ref<Role> hunter = Player::player->role;
    if (!hunter || !hunter->gun) co_return;
    if (hunter->ContainBuff(BuffID::Death)) {
        MissionBattle::Instance().Restart();
        co_await Script::KeepTrying(step, [] { return IsAsked() ? "" : "the node doesn't restart"; });
        co_return;
    }
    WeaponInfo* rifle = CultivateSystem::Instance().weaponSystem->GetWeapon(kSniperRifle);
    if (MissionBattle::Instance().Node()->nodeID >= kFirstNodeWithPeople &&
        &hunter->gun->WeaponInfo != rifle && rifle)
        hunter->ChangeToWeapon(*rifle);
    if (const Ref<Transform> target = NextTarget()) co_await FireAt(step, target);
}

Routine PlayAll(const Script::Step& step) {
    MissionBattle& battle = MissionBattle::Instance();
    co_await Arrive(step);
    Mission* mission = ChapterController::Instance().FindMission(kMission);
    if (!mission) throw ScriptError(step.where + ": the proving package isn't open");
    battle.EnterBattle(*mission);
    co_await Script::KeepTrying(step, [&battle] { return battle.Node() ? "" : "the ground isn't loaded"; });
    constexpr double kPatience = 600; // seconds for the whole mission
    const double began = Time::realTime;
    while (battle.Level() && !UIController::Instance().Get(WinName::MainResultAdsPop)->isVisiable()) {
        if (Time::realTime - began > kPatience) throw ScriptError(step.where + ": the mission doesn't end");
        if (!IsAsked())
            EventCenter::Dispatch(ConstKey::Event_CGSkip);
        else if (!FindFirst<AnimatorObject>())
            co_await ShootOnce(step);
        co_await RealSeconds(0.3f);
    }
    UIController::Instance().CloseWin(WinName::MainResultAdsPop);
    co_await Script::KeepTrying(step, [&battle] {
        return !battle.Level() && RealGame::IsAtRest() ? "" : "the main screen doesn't open";
    });
}

Routine Whole(Program&, const Script::Step& step) {
    for (int time = 1; time <= static_cast<int>(step.numbers[0]); ++time) {
        co_await PlayAll(step);
        malloc_trim(0);
        constexpr double kMega = 1 << 20;
        Log::Info(FormatText("mission {0}: {1} MB in use, {2} objects", time,
                             static_cast<int>(static_cast<double>(mallinfo2().uordblks) / kMega),
                             World::Current().FindAll<Transform>(true).size()));
    }
}

[[maybe_unused]] const bool knowsWhole = Script::Register("mission", 1, Whole);

} // namespace

} // namespace proving
