// What props do that a level has put somewhere, with what it says of them.
#pragma once

#include <string>

#include "engine/physics/Collider.h"
#include "game/campaign/people/AIGoods.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

class PropObject : public Component {
  public:
    int32_t ID = 0;
    std::string Parameter1, soundParameter;
    REFLECT(PropObject, Component, ID, Parameter1, soundParameter)
};

// Keeps its own colour, whatever the level paints its prop in.
class IgnoreChangeMeshColor : public Component {
  public:
    REFLECT(IgnoreChangeMeshColor, Component)
};

// Ore is found by instruments that come near it: `Parameter1` says how near.
class Ore : public PropObject {
  public:
    float Radius = 0;
    void OnStarted() override;
    void OnTriggerEnter(engine::Collider& other) override { Signal(other, true); }
    void OnTriggerExit(engine::Collider& other) override { Signal(other, false); }
    REFLECT(Ore, PropObject, Radius)

  private:
    static void Signal(engine::Collider& other, bool isNear);
};

// In somebody's hands. It is silent once he is hurt.
class ProspectingInstrument : public Component {
  public:
    MaybeRef<AIGoods> goods;
    Ref<SceneObject> Eff; // the signal
    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(ProspectingInstrument, Component, goods, Eff)

  private:
    void OnAiBeHurt(Ref<IHitObject>, Ref<AIBase> ai, Ref<IAttackObject>);
};

} // namespace game
