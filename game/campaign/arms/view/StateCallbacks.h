// Runs code when an animator enters or leaves a state. The callbacks are listed by name, beside the state
// machine of an authored animator:
//
//     { "type": "StateCallbacks", "states": [{ "state": "Idle", "callback": "UiOnEnterIdleController" }] }
#pragma once

#include "engine/animation/StateMachine.h"
#include "game/core/Common.h"
#include "game/core/Registry.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

struct StateCallback {
    std::string state, callback;
    // Each callback uses some of these.
    std::string animName;
    bool isStart = true, isExit = true;
    WeaponType weaponType{};
    REFLECT(StateCallback, void, state, callback, animName, isStart, isExit, weaponType)
};

class StateBehaviour { // base class, and a callback that does nothing
  public:
    explicit StateBehaviour(const StateCallback& config) : config(config) {}
    virtual ~StateBehaviour() = default;
    virtual void OnStateEnter(StateMachine&) {}
    virtual void OnStateExit(StateMachine&) {}

  protected:
    const StateCallback config;
};
using StateBehaviours = Registry<StateBehaviour, const StateCallback&>;

class StateCallbacks : public Component {
  public:
    std::vector<StateCallback> states;

    // Replaces all earlier callbacks.
    void Register(StateMachine& animator, const std::vector<StateCallback>& callbacks);

    REFLECT(StateCallbacks, Component, states)

  private:
    void OnEnter(const std::string& state);
    void OnLeave(const std::string& state);

    Ref<StateMachine> animator_;
    std::vector<std::pair<std::string, std::shared_ptr<StateBehaviour>>> behaviours_; // by state
};

} // namespace game
