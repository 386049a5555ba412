// A person: what he carries through the battle, how he is hurt, and how he dies.
//
//     person->Hurt(0.65f, part, &bullet, bullet.velocity);
//     person->DisappearDelay(3);
//
// His looks are a `HumanView`, what goes on in him an `AiController`; both are there once `LoadView` has
// answered true.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/campaign/people/HumanInfo.h"
#include "game/campaign/people/IAIState.h"
#include "game/world/animals/AIBase.h"
#include "game/world/role/IRole.h"

namespace game {

class AiController;
class HumanView;
class PropsModel;
enum class AIEventName : int32_t;

REFLECT_ENUM(AIGender, Male, Female)
REFLECT_ENUM(AICurrentState, Idle, Vigilance, Warning)

class IBattleRoleInfo {
  public:
    virtual ~IBattleRoleInfo() = default;
    virtual float GetMaxHp() const = 0;
};

class HumanBase : public AIBase {
  public:
    HumanBase(const AIInfo& item, Ref<SceneObject> parent);
    ~HumanBase() override;

    HumanInfo Info;
    AIGender Gender{};

    // ---- His looks ----
    Ref<HumanView> humanView() const { return view_; }
    Ref<AITransform> view() const override;
    AiController* Ctrl() const; // none without looks
    bool LoadView() override;
    void UnloadView() override;
    engine::Event<> OnLoadViewComplete; // after `LoadViewComplete`
    engine::Event<Ref<HumanView>> OnLoadTransComplete;
    std::function<void()> OnLoadComplete; // kept for whoever asks; nothing calls it
    void SetLoadComplateCallBack(std::function<void()> call) { OnLoadComplete = std::move(call); }

    // ---- What he is doing ----
    void ChangeStation(AIState state);
    AICurrentState aICurrentState{}; // how much he is on his guard
    IAIState* GetAIState() const { return m_state.get(); }
    void SetState(std::unique_ptr<IAIState> state); // ends the last one
    bool canHear = true, canSee = true;
    void Blind() { canHear = canSee = false; }
    virtual void DoAction(const std::string& /*ID*/, const Texts& /*arguments*/) {}
    void OnEventGet(const std::string& eventID, Ref<PropsModel> model); // of a prop

    // ---- His life: outside a duel one shot is worth about a whole one ----
    float preHP = 1; // what is left when all that is on its way has hit
    IBattleRoleInfo* battleRoleInfo = nullptr;
    HitMaterial killMaterial{}; // where the shot that will kill him is going to hit
    float GetHurtDamage(HitMaterial part, const IArrow* arrow = nullptr) const;
    bool PreChangeHp(int value); // true: that will kill him
    bool PreChangeHp(HitMaterial part, const IArrow* arrow);
    void AddHp(int value);
    void InitBirthProperty();
    static HitMaterial GetRandomHitMaterial() { return AnyPart(); }
    virtual bool CanBeAttackedByPlayer() const { return true; }
    virtual bool HaveLastArrow() const { return true; }
    virtual bool JudgeLaterArrow() const { return false; }

    // ---- Hurt and death ----
    void Hurt(float value, Ref<IHitObject> part, Vector3 velocity) override {
        Hurt(value, part, nullptr, velocity);
    }
    void Hurt(float value, Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity);
    // As much as that part takes.
    void Hurt(Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity);
    void HurtOnCripple(Ref<IHitObject> part);
    void BeDead() { BeDead(nullptr, nullptr, Vector3(0)); }
    void BeDead(Ref<IHitObject> part, Ref<IAttackObject> attacker, Vector3 velocity);
    std::function<void()> OnHurt;
    bool BeHeadShot = false;
    std::vector<KillWayInfo> BeKilledWays;
    Ref<IAttackObject> killer;
    Ref<AIBase> killerAI;
    virtual void OnBeforeDie() {}
    virtual std::string GetHurtAnim(HitMaterial) const { return ""; }
    virtual bool ignoreHitAnim() const { return false; }
    bool ignoreHurtAnim = false;
    void PlayDieAnim(HitMaterial part); // for who doesn't fall as a body does
    // ---- Marks that others leave on him ----
    bool isDriver = false, reciveAttackOrder = true, ignoreOtherFire = false, ignoreDeadAnim = false,
         playedFearAudio = false, playedWarnAudio = false, isIgnoreTask = false, IsMarkLastArrow = false;

    // ---- Held still ----
    bool isFreeze = false, isFreezeOnLastArrow = false, changeIgnorePuppetDead = false;
    void Freeze();
    void FreezePVP(); // his clips are put away, too
    void UnFreeze();
    void FreezeOnLastArrow(); // while the last shot flies
    void UnFreezeOnAfterLastArrow();
    bool IgnorePuppetDead() const { return AiInfo.ignorePuppet || isFreeze; }
    bool IsHeld() const { return isFreeze || isFreezeOnLastArrow || state() == AIState::Hurt; }
    // Of his own time, as his clips have it: none pass while he is held, and after a hit all begin anew.
    Routine OwnSeconds(float seconds);

    // ---- He goes ----
    bool isEnvironmentAI = false; // he belongs to no node
    bool destroyed() const { return destroyed_; }
    void Destroy() override;
    void DisappearDelay(float seconds);
    void DestroyDelay(float seconds); // with all that his death has left
    std::vector<Ref<SceneObject>> deathObjs;
    void ThrowHandObj(Vector3 force);
    void PlayHurtBloodEffect(Ref<engine::Collider> collider, Vector3 point, Vector3 way);
    void PlayBloodEffect(Vector3 point, Ref<engine::Collider> ground);
    void UnLoadSelf(); // gets out of a car

    // ---- Greeting: he turns to the other, and back when he is done; what is more urgent ends it ----
    bool IsAtEase() const { return state() <= AIState::Patrol && !greeting_; }
    virtual bool LooksRound() const { return false; } // he asks the next one in each frame
    virtual Ref<AIBase> IsSeeSpecialAI() { return nullptr; }
    void DoSendInteract(Ref<AIBase> target);
    void DoResponseInteract(Ref<AIBase> sender, AIEventName eventName);
    virtual Routine DoSendInteractCor(Ref<AIBase> target);
    virtual Routine DoResponseInteractCor(Ref<AIBase> sender, AIEventName eventName);
    virtual std::string GetSenderEventName(Ref<AIBase>) const { return "AIEventSayHello"; }
    virtual std::string GetReciverEventName(Ref<AIBase>, AIEventName) const { return "AIEventSayHello"; }
    bool IsTargetInView(Ref<AIBase> target) const; // beside him and before his eyes
    void ShowNPCTip() {}
    static Routine NextEventDelay() { co_await NextFrame(); }

    static inline std::string LevelFile; // the file that its people come from, for the log
    std::string Label() const override;

  private:
    Ref<SceneObject> LoadAIView();
    void PutOnGoods(); // what he wears and holds, by his entry
    Routine GetOverHit();
    void PuppetDead(Ref<IHitObject> part, Vector3 velocity);
    void Hold(bool hold);

    Ref<HumanView> view_;
    std::unique_ptr<IAIState> m_state;
    bool destroyed_ = false;
    AIState beforeHit_{};
    int hits_ = 0;
    engine::RoutineHandle greeting_;
};

} // namespace game
