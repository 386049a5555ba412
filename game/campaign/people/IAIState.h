// Base class for the states of a person. Has no subclasses: the routines of `Villager` control its people.
#pragma once

#include <string>

#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"

namespace game {

class HumanBase;

REFLECT_ENUM(InteractionState, None, Interacting)

class IAIState {
  public:
    explicit IAIState(HumanBase& ai) : m_ai(ai) {}
    virtual ~IAIState() = default;

    std::string StateName = "IAIState";
    virtual std::string ToString() const { return FormatText("当前怪物状态为:{0}", StateName); }
    virtual void StateBegin() { GameDebug::Log("状态开始: " + StateName); }
    virtual void StateEnd() { GameDebug::Log("状态结束: " + StateName); }

  protected:
    HumanBase& m_ai; // the person in this state
};

} // namespace game
