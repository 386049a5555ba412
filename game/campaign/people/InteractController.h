// Lets people greet each other: a person who sees somebody new turns to them, and gets an answer.
#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

class AIBase;
class HumanBase;

REFLECT_ENUM(AIEventName, AIEventSayHello = 1, AIEventReport, AIEventShootShoulder, AIEventBow, AIEventSalute,
             AIEventFulminate)

class InteractController : public Object {
  public:
    explicit InteractController(HumanBase& ai);

    bool pauseInteract = false; // greets nobody new
    void Pause() { pauseInteract = true; }
    void UnPause() { pauseInteract = false; }
    std::vector<Ref<AIBase>> InteractionList; // people they have already met
    bool IsInteracting = false, IsWaitingInteract = false;

  private:
    void OnGameUpdate();
    // Answers the greeting if `target` is this person.
    void OnReciveAIEvent(Ref<AIBase> sender, Ref<AIBase> target, AIEventName eventName);

    HumanBase& owner_;
};

} // namespace game
