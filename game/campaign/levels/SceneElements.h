// Small building blocks of battle scenes, and of the hunters in them.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/world/role/IRole.h"

namespace game {

class AIBase;
enum class AIEventName : int32_t;

// Base class for what is attached to a hunter during a battle.
class ElementBase : public IElement {
  public:
    explicit ElementBase(Ref<IRole> role) : owner(role) {}
    const Ref<IRole> owner;
    virtual void Dispose() {}
    virtual void OnBattleStart() {}
    virtual void OnBattleResult() {}
    virtual void OnBattleExit() {}
};

// An interaction of a person with others who come near. It happens once with each of them.
class AIEventBase {
  public:
    virtual ~AIEventBase() = default;
    std::vector<Ref<AIBase>> ignoreList;  // those it has happened with
    std::vector<Ref<AIBase>> reciverList; // those it can happen with
    Ref<AIBase> self, targetAI;
    AIEventName aiEventName{};
    bool isSender = false, isReciver = false;
    float triggerDistance = 0;
    std::vector<AIEventName> reciveEvents;

    virtual bool IsConditionTrue(); // whether somebody new is near, who becomes `targetAI`
    void SendEvent();
    virtual void DoActionAfterSendEvent() {}
    virtual void ResponseEvent(Ref<AIBase> /*sender*/, Ref<AIBase> /*target*/, AIEventName) {}
};

// Turns to its target, with rising speed. For trying out a scene.
class TestRoleInLevel : public Component {
  public:
    MaybeRef<Transform> Target;
    float AngleSpeed = 1;
    void OnUpdate() override;
    REFLECT(TestRoleInLevel, Component, Target, AngleSpeed)
};

class PVPMarkers : public Component {
  public:
    REFLECT(PVPMarkers, Component)
};

} // namespace game
