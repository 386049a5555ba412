// What happens at a point of somebody's way, or at his death: a hat flies off, others hear him. A kind
// derives from this and makes itself known by its `EventType`:
//
//     [[maybe_unused]] const bool known = PointEvents::Add<Jump>("Jump");
#pragma once

#include "engine/base/Ref.h"
#include "game/core/Registry.h"
#include "game/data/levels/LevelInfo.h"

namespace game {

class AIBase;

class NPCPointEvent {
  public:
    virtual ~NPCPointEvent() = default; // whatever it began ends with it

    virtual void Invoke(const Texts& parameters) = 0;
    bool IsComplete() const { return isDone_; }

    Ref<AIBase> AI; // both are there before `Invoke`
    PointEvent pointEvent;

  protected:
    void Done() { isDone_ = true; } // he may go on

  private:
    bool isDone_ = false;
};

using PointEvents = Registry<NPCPointEvent>; // by EventType

// Runs it; whoever asked keeps it until it is complete. None, with a log line, for an unknown one.
std::shared_ptr<NPCPointEvent> DoAction(const PointEvent& event, AIBase& ai);

} // namespace game
