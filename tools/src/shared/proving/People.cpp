// The tasks of the proving mission that are about people, and the events that people trigger at a point or
// when they die.
#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/frame/Timers.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/battle/Roster.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanView.h"
#include "game/campaign/people/Villager.h"
#include "game/core/EventCenter.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AITransform.h"
#include "tools/src/shared/proving/Steps.h"

using namespace game;

namespace proving {

namespace {

std::vector<Ref<AIBase>> CurrentCreatures() {
    const auto* roster = MissionBattle::Instance().animals;
    return roster ? roster->CurrentNodeAIs : std::vector<Ref<AIBase>>();
}

// ---- Tasks ----

class KeyAIFleeSuccess : public GameTaskItem { // a key person has to reach safety
  public:
    using GameTaskItem::GameTaskItem;
    bool IsSuccess() override {
        return std::ranges::any_of(CurrentCreatures(), [](const Ref<AIBase>& each) {
            return each && each->AiInfo.isKey && each->state() == AIState::Hide;
        });
    }
};

class DontKillAnyone : public GameTaskItem {
  public:
    using GameTaskItem::GameTaskItem;
    bool IsFail() override {
        return std::ranges::any_of(CurrentCreatures(),
                                   [](const Ref<AIBase>& each) { return each && each->isDead(); });
    }
};

// Enemies can call others for help. Those have to be killed, too.
class KillAllEnemy : public GameTaskItem {
  public:
    explicit KillAllEnemy(const TaskItem& task) : GameTaskItem(task) {
        EventCenter::GetEvent(ConstKey::Event_Ai_Change_Station)
            ->Register(this, &KillAllEnemy::OnStateChanged);
    }
    bool IsSuccess() override {
        return IsStart && std::ranges::none_of(CurrentCreatures(), [](const Ref<AIBase>& each) {
                   return each && each->AiInfo.camp == AIType::Enemy && !each->isDead() &&
                          each->AiInfo.PathName.empty();
               });
    }

  private:
    void OnStateChanged(Ref<AIBase> creature, AIState newState, AIState) {
        auto* roster = MissionBattle::Instance().GetCtrl<Roster>();
        if (!IsStart || newState != AIState::CallHelp || !roster) return;
        for (int UID : creature->AiInfo.beSummonerUIDs) roster->SummonAI(UID);
    }
};

// Fails some seconds after the hunter's death. Until then, the player can restart the node.
class PlayerDead : public GameTaskItem {
  public:
    using GameTaskItem::GameTaskItem;
    bool IsFail() override {
        constexpr double kSecondsToRestart = 4;
        const Ref<Role> hunter = Player::player->role;
        if (!IsStart || !hunter || !hunter->isDead()) return deathTime_ = 0, false;
        if (deathTime_ == 0) deathTime_ = Time::time;
        return Time::time - deathTime_ > kSecondsToRestart;
    }

  private:
    double deathTime_ = 0;
};

// ---- Events ----

class TriggerDieWay : public NPCPointEvent { // sets how this person will die, such as "AIFallDie"
  public:
    void Invoke(const Texts& parameters) override {
        const Ref<HumanView> view = AI ? AI->view().As<HumanView>() : nullptr;
        if (view && !parameters.empty()) view->aiDieWay = parameters[0];
        Done();
    }
};

class PlayAnim : public NPCPointEvent {
  public:
    void Invoke(const Texts&) override {
        const Ref<Villager> villager = AI.As<Villager>();
        AnimController* animator = villager && villager->Ctrl() ? villager->Ctrl()->AnimCtrl.get() : nullptr;
        const AnimController::State animationState =
            animator ? animator->PlayAnim(AIAnimType::Special, pointEvent.AnimName) : nullptr;
        if (!animationState) return Done();
        animationEndTimer_ = After(animationState->Length(), engine::Clock::Scaled, [this] { Done(); });
    }
    ~PlayAnim() override { animationEndTimer_.Cancel(); }

  private:
    Cancellable animationEndTimer_;
};

class SendEvent : public NPCPointEvent { // a scream that others hear
  public:
    void Invoke(const Texts&) override {
        if (AI && AI->view())
            AIPerception::Instance().Add({.soundName = "Wail",
                                          .from = AI->view()->transform->Position(),
                                          .soundRadius = 40,
                                          .soundLength = 2});
        Done();
    }
};

// ---- Shooting at them ----

Routine FireAtUID(Program&, const Script::Step& step) {
    Ref<Transform> target;
    for (const Ref<AIBase>& creature : CurrentCreatures())
        if (creature && creature->AiInfo.UID == static_cast<int>(step.numbers[0]) && creature->view())
            target = creature->view()->ChestPoint ? Ref<Transform>(creature->view()->ChestPoint)
                                                  : Ref(creature->view()->transform);
    co_await FireAt(step, target);
}

[[maybe_unused]] const bool arePeopleRulesRegistered =
    TaskKinds::Add<KeyAIFleeSuccess>("KeyAIFleeSuccess") &&
    TaskKinds::Add<DontKillAnyone>("DontKillAnyone") && TaskKinds::Add<KillAllEnemy>("KillAllEnemy") &&
    TaskKinds::Add<PlayerDead>("PlayerDead") && PointEvents::Add<TriggerDieWay>("TriggerDieWay") &&
    PointEvents::Add<PlayAnim>("PlayAnim") && PointEvents::Add<SendEvent>("SendEvent") &&
    Script::Register("fire-at", 1, FireAtUID);

} // namespace

} // namespace proving
