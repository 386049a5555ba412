// Something that a person wears. Things on the back play the same animation as the person.
#pragma once

#include "engine/animation/StateMachine.h"
#include "game/core/Common.h"

namespace game {

class HumanBase;

REFLECT_ENUM(PartType, None, Head, RightHand, LeftHand, Back, RealBack, Body, Face)

class AIGoods : public Component {
  public:
    PartType Type{};
    Ref<HumanBase> owner;
    Ref<StateMachine> animator;
    void SetColor(Color color);

    void OnCreated() override;
    void OnUpdate() override;

    REFLECT(AIGoods, Component, Type)
};

class AICamera : public AIGoods { // around the neck
  public:
    REFLECT(AICamera, AIGoods)
};

} // namespace game
