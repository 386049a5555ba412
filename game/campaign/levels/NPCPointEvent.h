// An event at a point of a person's path or at a death, such as a hat that flies off. Each kind of event
// derives from this class and registers itself by its `EventType`:
//
//     [[maybe_unused]] const bool isRegistered = PointEvents::Add<Jump>("Jump");
#pragma once

#include "engine/base/Ref.h"
#include "game/core/Registry.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class NPCPointEvent {
  public:
    virtual ~NPCPointEvent() = default; // must stop what the event has started

    virtual void Invoke(const Texts& parameters) = 0;
    bool IsComplete() const { return isComplete_; }

    // Both fields are set before `Invoke`.
    Ref<AIBase> AI;
    PointEvent pointEvent;

  protected:
    void Done() { isComplete_ = true; } // lets the person walk on

  private:
    bool isComplete_ = false;
};

using PointEvents = Registry<NPCPointEvent>; // by EventType

// Runs the event. The caller must keep the result until `IsComplete()`. Returns null and logs an error if the
// type of event is unknown.
std::shared_ptr<NPCPointEvent> DoAction(const PointEvent& event, AIBase& ai);

} // namespace game
