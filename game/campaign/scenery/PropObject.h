// The behaviour of props that a level has placed, with their parameters from the level.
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

// Keeps its own colour, even if the level says another one for the prop.
class IgnoreChangeMeshColor : public Component {
  public:
    REFLECT(IgnoreChangeMeshColor, Component)
};

// A place with ore. A `ProspectingInstrument` within `Parameter1` metres gives a signal.
class Ore : public PropObject {
  public:
    float Radius = 0;
    void OnStarted() override;
    void OnTriggerEnter(Collider& other) override { SetSignalVisible(other, true); }
    void OnTriggerExit(Collider& other) override { SetSignalVisible(other, false); }
    REFLECT(Ore, PropObject, Radius)

  private:
    static void SetSignalVisible(Collider& collider, bool isVisible);
};

// An instrument in a person's hands. Its signal stops when the person is hurt.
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
