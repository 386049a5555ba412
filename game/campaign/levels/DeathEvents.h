// Battle controller that runs the events that a level lists for a death (`dieSendEventItems`).
#pragma once

#include <memory>
#include <vector>

#include "game/battle/BattleController.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class NPCPointEvent;

class DeathEvents : public IBattleCtrl, public Object {
  public:
    explicit DeathEvents(const LevelInfo& level);
    ~DeathEvents() override;

    void Reset() override { runningEvents_.clear(); }

  private:
    void OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&);

    const uint32_t levelID_;
    // Each death has its own events, even if several people share a level entry.
    std::vector<std::shared_ptr<NPCPointEvent>> runningEvents_;
};

} // namespace game
