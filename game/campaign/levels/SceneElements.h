// Small things that scenes and hunters of a battle are built of.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/world/role/IRole.h"

namespace game {

class AIBase;
enum class AIEventName : int32_t;

// What a hunter carries through a battle.
class ElementBase : public IElement {
  public:
    explicit ElementBase(Ref<IRole> role) : owner(role) {}
    const Ref<IRole> owner;
    virtual void Dispose() {}
    virtual void OnBattleStart() {}
    virtual void OnBattleResult() {}
    virtual void OnBattleExit() {}
};

// Somebody does something to whoever comes near, once to each.
class AIEventBase {
  public:
    virtual ~AIEventBase() = default;
    std::vector<Ref<AIBase>> ignoreList;  // who has had his turn
    std::vector<Ref<AIBase>> reciverList; // who may come
    Ref<AIBase> self, targetAI;
    AIEventName aiEventName{};
    bool isSender = false, isReciver = false;
    float triggerDistance = 0;
    std::vector<AIEventName> reciveEvents;

    virtual bool IsConditionTrue(); // then `targetAI` is near
    void SendEvent();
    virtual void DoActionAfterSendEvent() {}
    virtual void ResponseEvent(Ref<AIBase> /*sender*/, Ref<AIBase> /*target*/, AIEventName) {}
};

// Turns to its target, quicker and quicker: to try a place out with.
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
