#include "game/campaign/arms/view/StateCallbacks.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Routine.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/spare/core/SpareKeys.h"

namespace game {

REGISTER_COMPONENT(StateCallbacks)

void StateCallbacks::Register(StateMachine& animator, const std::vector<StateCallback>& callbacks) {
    if (animator_) {
        animator_->onEnter.Remove(this, &StateCallbacks::OnEnter);
        animator_->onLeave.Remove(this, &StateCallbacks::OnLeave);
    }
    animator_ = &animator;
    states = callbacks;
    behaviours_.clear();
    for (const StateCallback& each : states)
        if (auto behaviour = StateBehaviours::Make(each.callback, each))
            behaviours_.emplace_back(each.state, behaviour);
    animator.onEnter.Add(this, &StateCallbacks::OnEnter);
    animator.onLeave.Add(this, &StateCallbacks::OnLeave);
}

void StateCallbacks::OnEnter(const std::string& state) {
    for (const auto& [callbackState, behaviour] : behaviours_)
        if (callbackState == state) behaviour->OnStateEnter(*animator_);
}
void StateCallbacks::OnLeave(const std::string& state) {
    for (const auto& [callbackState, behaviour] : behaviours_)
        if (callbackState == state) behaviour->OnStateExit(*animator_);
}

// ---- The callbacks ----

namespace {

class OnPlayerAnimatorComplete : public StateBehaviour {
  public:
    using StateBehaviour::StateBehaviour;
    void OnStateEnter(StateMachine&) override { CheckAnimName(config.isStart); }
    void OnStateExit(StateMachine&) override { CheckAnimName(config.isExit); }

  private:
    void CheckAnimName(bool isNameNeeded) const {
        if (isNameNeeded && config.animName.empty())
            Log::Error("the callback of the state " + config.state + " needs an animName");
    }
};

// Puts the hands into their idle state as soon as the hunter holds a weapon.
Routine ResetToIdle(Ref<StateMachine> hands) {
    co_await Until([hands] { return !hands || Weapon::InHand(); });
    if (!hands) co_return;
    hands->Set("idleHor", 0);
    hands->Set("idleVer", 0);
    if (auto* animationCtrl = Weapon::InHand()->animatorCtrl.get())
        animationCtrl->isPlayingType = RoleAnimType::Idle;
}

class OnPlayIdleAnim : public StateBehaviour {
  public:
    using StateBehaviour::StateBehaviour;
    // The routine runs on the hands, so it ends when they are hidden or destroyed.
    void OnStateEnter(StateMachine& hands) override { StartRoutine(&hands, ResetToIdle(&hands)); }
};

class UiOnEnterAnyStateController : public StateBehaviour {
  public:
    using StateBehaviour::StateBehaviour;
    void OnStateEnter(StateMachine& animator) override { animator.Set(ConstKey::Ui_Role_Any_State, 0); }
};

// Chooses a random idle animation. A bow has five, and alternates between the first two and the last three.
class UiOnEnterIdleController : public StateBehaviour {
  public:
    using StateBehaviour::StateBehaviour;
    void OnStateEnter(StateMachine& animator) override {
        const bool isBow = config.weaponType == WeaponType::CompositeArch;
        if (!isBow && config.weaponType != WeaponType::Hidden && config.weaponType != WeaponType::HandArch)
            return;
        const bool usesLastThree = isBow && animator.Get(ConstKey::Ui_Role_Idle_Random) <= 2;
        const int nextIdleNumber = usesLastThree ? Random::IntInclusive(3, 5) : Random::IntInclusive(1, 2);
        animator.Set(ConstKey::Ui_Role_Idle_Random, static_cast<float>(nextIdleNumber));
    }
};

class Hidder_fire_reload_4 : public StateBehaviour { // the hand loads the next arrow
  public:
    using StateBehaviour::StateBehaviour;
    void OnStateEnter(StateMachine&) override {
        const Ref<Weapon> weapon = Weapon::InHand();
        if (!weapon) return;
        weapon->SetRightHandArrowVisibal(true);
        weapon->SetHiddenArrowVisibal(false);
    }
    void OnStateExit(StateMachine&) override {
        if (const Ref<Weapon> weapon = Weapon::InHand()) weapon->SetHiddenArrowVisibal(true);
    }
};

[[maybe_unused]] const bool areStateCallbacksRegistered =
    StateBehaviours::Add<OnPlayerAnimatorComplete>("OnPlayerAnimatorComplete") &&
    StateBehaviours::Add<StateBehaviour>("OnWeaponAnimatorComplete") &&
    StateBehaviours::Add<OnPlayIdleAnim>("OnPlayIdleAnim") &&
    StateBehaviours::Add<UiOnEnterAnyStateController>("UiOnEnterAnyStateController") &&
    StateBehaviours::Add<UiOnEnterIdleController>("UiOnEnterIdleController") &&
    StateBehaviours::Add<StateBehaviour>("MAnimatorBehaviour") &&
    StateBehaviours::Add<StateBehaviour>("OnlayerAnimatorCallBack") &&
    StateBehaviours::Add<StateBehaviour>("Hidder_fire_reload_1") &&
    StateBehaviours::Add<StateBehaviour>("Hidder_fire_reload_3") &&
    StateBehaviours::Add<Hidder_fire_reload_4>("Hidder_fire_reload_4");

} // namespace

} // namespace game
