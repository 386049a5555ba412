// The side of a battle that lets happen at a death what the dead one's entry in the level names.
#pragma once

#include <memory>
#include <vector>

#include "game/battle/BattleController.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class NPCPointEvent;

class DeathEvents : public IBattleCtrl, public engine::Object {
  public:
    explicit DeathEvents(const LevelInfo& level);
    ~DeathEvents() override;

    void Reset() override { running_.clear(); }

  private:
    void OnAiDead(Ref<AIBase> ai, Ref<IHitObject>, const std::vector<KillWayInfo>&);

    const uint32_t levelID_;
    std::vector<std::shared_ptr<NPCPointEvent>> running_; // each death has its own, also of one entry
};

} // namespace game
