#include "game/campaign/levels/NPCPointEvent.h"

#include "game/core/FormatText.h"
#include "game/world/animals/AIBase.h"

namespace game {

std::shared_ptr<NPCPointEvent> DoAction(const PointEvent& event, AIBase& ai) {
    std::shared_ptr<NPCPointEvent> running = PointEvents::Make(ToText(event.evenType));
    if (!running) return nullptr;
    running->AI = &ai;
    running->pointEvent = event;
    running->Invoke(event.param);
    return running;
}

} // namespace game
