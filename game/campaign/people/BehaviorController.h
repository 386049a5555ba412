// Base class for a person's everyday behaviour, until something alarms them. Does nothing by itself, and has
// no subclasses: `Villager` controls its people directly.
#pragma once

#include "engine/base/Math.h"
#include "game/core/Common.h"
#include "game/world/animals/AIBase.h"

namespace game {

class HumanBase;

REFLECT_ENUM(BehaviorState, NONE, PAUSE, STOP, RUNNING)

class BehaviorController {
  public:
    explicit BehaviorController(HumanBase& owner) : owner_(owner) {}
    virtual ~BehaviorController() = default;

    virtual void StartBehavior() {}
    virtual void PauseBehavior() {}
    virtual void ContinueBehavior() {}
    virtual void StopBehavior() {}
    virtual void RemoveBehavior() {}
    virtual void Reset() {}
    virtual void OnHurt() {}
    virtual void OnDie() {}

    // ---- Memory ----
    AIState CurrentState{}, LastAiState{}, BeforeFoundExceptionState{};
    bool recordStayPosition = false;
    Vector3 LastAiStay{0};
    Quaternion LastAiRotation = kIdentity;

  protected:
    HumanBase& owner_;
};

} // namespace game
