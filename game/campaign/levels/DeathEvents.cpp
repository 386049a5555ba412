#include "game/campaign/levels/DeathEvents.h"

#include "engine/base/Log.h"
#include "game/battle/ExtraControllers.h"
#include "game/campaign/levels/NPCPointEvent.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/AIBase.h"

namespace game {

[[maybe_unused]] static const bool isDeathEventsRegistered =
    ExtraControllers::Add<DeathEvents>("DeathEvents");

DeathEvents::DeathEvents(const LevelInfo& level) : levelID_(level.ID) {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &DeathEvents::OnAiDead);
}
DeathEvents::~DeathEvents() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &DeathEvents::OnAiDead);
}

void DeathEvents::OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&) {
    std::erase_if(runningEvents_, [](const auto& event) { return event->IsComplete(); });
    if (!ai->AiInfo.isDieSendEvent) return;
    for (const PointEvent& event : ai->AiInfo.dieSendEventItems) {
        if (auto runningEvent = DoAction(event, *ai))
            runningEvents_.push_back(std::move(runningEvent));
        else
            Log::Error(FormatText("Hunt/leveldata/{0}.json: unknown event at the death of UID {1}: {2}",
                                  levelID_, ai->AiInfo.UID, event.evenType));
    }
}

} // namespace game
