// A person in a battle: what they carry, how they are hurt, and how they die.
//
//     person->Hurt(0.65f, part, &bullet, bullet.velocity);
//     person->DisappearDelay(3);
//
// The person's model is a `HumanView`, and what they do is controlled by an `AiController`. Both exist once
// `LoadView` has returned true.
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
    HumanBase(const AIInfo& aiInfo, Ref<SceneObject> parent);
    ~HumanBase() override;

    HumanInfo Info;
    AIGender Gender{};

    // ---- Model ----
    Ref<HumanView> humanView() const { return view_; }
    Ref<AITransform> view() const override;
    AiController* Ctrl() const; // null without a view
    bool LoadView() override;
    void UnloadView() override;
    Event<> OnLoadViewComplete; // after `LoadViewComplete`
    Event<Ref<HumanView>> OnLoadTransComplete;
    std::function<void()> OnLoadComplete; // never called
    void SetLoadComplateCallBack(std::function<void()> onLoaded) { OnLoadComplete = std::move(onLoaded); }

    // ---- State ----
    void ChangeStation(AIState state);
    AICurrentState aICurrentState{}; // how alert the person is
    IAIState* GetAIState() const { return m_state.get(); }
    void SetState(std::unique_ptr<IAIState> state); // ends the previous one
    bool canHear = true, canSee = true;
    void Blind() { canHear = canSee = false; }
    virtual void DoAction(const std::string& /*ID*/, const Texts& /*arguments*/) {}
    void OnEventGet(const std::string& eventID, Ref<PropsModel> model); // called for each event of a prop

    // ---- Life: starts at 1. A shot takes all or most of it ----
    float preHP = 1; // what will be left when all shots in flight have hit
    IBattleRoleInfo* battleRoleInfo = nullptr;
    HitMaterial killMaterial{}; // where the shot that will kill the person is going to hit
    float GetHurtDamage(HitMaterial part, const IArrow* arrow = nullptr) const;
    bool PreChangeHp(int damage); // takes `damage` from `preHP`; true: the person is going to die
    bool PreChangeHp(HitMaterial part, const IArrow* arrow);
    void AddHp(int addedHp);
    void InitBirthProperty();
    static HitMaterial GetRandomHitMaterial() { return RandomBodyPart(); }
    virtual bool CanBeAttackedByPlayer() const { return true; }
    virtual bool HaveLastArrow() const { return true; }
    virtual bool JudgeLaterArrow() const { return false; }

    // ---- Hurt and death ----
    void Hurt(float damage, Ref<IHitObject> hitPart, Vector3 hitVelocity) override {
        Hurt(damage, hitPart, nullptr, hitVelocity);
    }
    void Hurt(float damage, Ref<IHitObject> hitPart, Ref<IAttackObject> attacker, Vector3 hitVelocity);
    // Calculates the damage with `GetHurtDamage`.
    void Hurt(Ref<IHitObject> hitPart, Ref<IAttackObject> attacker, Vector3 hitVelocity);
    void HurtOnCripple(Ref<IHitObject> hitPart);
    void BeDead() { BeDead(nullptr, nullptr, Vector3(0)); }
    void BeDead(Ref<IHitObject> hitPart, Ref<IAttackObject> attacker, Vector3 hitVelocity);
    std::function<void()> OnHurt;
    bool BeHeadShot = false;
    std::vector<KillWayInfo> BeKilledWays;
    Ref<IAttackObject> killer;
    Ref<AIBase> killerAI;
    virtual void OnBeforeDie() {}
    virtual std::string GetHurtAnim(HitMaterial) const { return ""; }
    virtual bool ignoreHitAnim() const { return false; }
    bool ignoreHurtAnim = false;
    void PlayDieAnim(HitMaterial hitMaterial); // for those who don't fall as a ragdoll
    // ---- Flags that other code sets ----
    bool isDriver = false, reciveAttackOrder = true, ignoreOtherFire = false, ignoreDeadAnim = false,
         playedFearAudio = false, playedWarnAudio = false, isIgnoreTask = false, IsMarkLastArrow = false;

    // ---- Freezing ----
    bool isFreeze = false, isFreezeOnLastArrow = false, changeIgnorePuppetDead = false;
    void Freeze();
    void FreezePVP(); // also disables the animation
    void UnFreeze();
    void FreezeOnLastArrow(); // while the last shot flies
    void UnFreezeOnAfterLastArrow();
    bool IgnorePuppetDead() const { return AiInfo.ignorePuppet || isFreeze; }
    bool IsImmobile() const { return isFreeze || isFreezeOnLastArrow || state() == AIState::Hurt; }
    // Waits for `seconds`, or until the person dies. The time stops while the person is frozen, and starts
    // over after a hit.
    Routine OwnSeconds(float seconds);

    // ---- Removal ----
    bool isEnvironmentAI = false; // belongs to no node
    bool destroyed() const { return isDestroyed_; }
    void Destroy() override;
    void DisappearDelay(float seconds);
    void DestroyDelay(float seconds); // also removes `deathObjs`
    std::vector<Ref<SceneObject>> deathObjs;
    void ThrowHandObj(Vector3 force);
    void PlayHurtBloodEffect(Ref<Collider> collider, Vector3 point, Vector3 direction);
    void PlayBloodEffect(Vector3 point, Ref<Collider> groundCollider);
    void UnLoadSelf(); // gets out of a car

    // ---- Greeting: both people turn to each other, and back afterwards. States after `Patrol` end it ----
    bool IsAtEase() const { return state() <= AIState::Patrol && !greetingRoutine_; }
    virtual bool LooksForPeople() const { return false; } // true: `IsSeeSpecialAI` is called in every frame
    virtual Ref<AIBase> IsSeeSpecialAI() { return nullptr; }
    void DoSendInteract(Ref<AIBase> target);
    void DoResponseInteract(Ref<AIBase> sender, AIEventName eventName);
    virtual Routine DoSendInteractCor(Ref<AIBase> target);
    virtual Routine DoResponseInteractCor(Ref<AIBase> sender, AIEventName eventName);
    virtual std::string GetSenderEventName(Ref<AIBase>) const { return "AIEventSayHello"; }
    virtual std::string GetReciverEventName(Ref<AIBase>, AIEventName) const { return "AIEventSayHello"; }
    bool IsTargetInView(Ref<AIBase> target) const; // less than a metre away, and in front
    void ShowNPCTip() {}
    static Routine NextEventDelay() { co_await NextFrame(); }

    static inline std::string LevelFile; // where the current people come from; for log messages
    std::string Label() const override;

  private:
    Ref<SceneObject> LoadAIView();
    void PutOnGoods(); // adds what the person wears and holds, as listed in the level entry
    Routine ResumeAfterHit();
    // Drops what the person carries, and starts the fall.
    void PuppetDead(Ref<IHitObject> hitPart, Vector3 hitVelocity);
    void SetAnimAndGreetingPaused(bool isPaused);

    Ref<HumanView> view_;
    std::unique_ptr<IAIState> m_state; // null, because the game has no such states; see `state()`
    bool isDestroyed_ = false;
    AIState stateBeforeHit_{};
    int hitCount_ = 0;
    RoutineHandle greetingRoutine_;
};

} // namespace game
