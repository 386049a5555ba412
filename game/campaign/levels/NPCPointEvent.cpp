#include "game/campaign/levels/NPCPointEvent.h"

#include "game/core/FormatText.h"
#include "game/world/animals/AIBase.h"

namespace game {

std::shared_ptr<NPCPointEvent> DoAction(const PointEvent& event, AIBase& ai) {
    std::shared_ptr<NPCPointEvent> runningEvent = PointEvents::Make(ToText(event.evenType));
    if (!runningEvent) return nullptr;
    runningEvent->AI = &ai;
    runningEvent->pointEvent = event;
    runningEvent->Invoke(event.param);
    return runningEvent;
}

} // namespace game
