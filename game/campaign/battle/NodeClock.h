// The clock of a campaign battle. It only runs in nodes with a time limit.
#pragma once

#include "game/battle/BattleTimerCtrl.h"
#include "game/core/Util.h"
#include "game/data/levels/LevelInfo.h"
#include "game/time/Timer.h"

namespace game {

class NodeClock : public BattleTimerCtrl {
  public:
    std::function<void()> OnRestartCallback;
    void OnRestart(const LevelInfo& level) override {
        if (OnRestartCallback) OnRestartCallback();
        BattleTimerCtrl::OnRestart(level);
    }
    void OnNextEvent(const NodeInfo*, const NodeInfo& node) override {
        timeClock->Pause();
        if (!node.isTimeTick) return;
        timeClock->SetDefaultTime(Util::ToFloat(node.timeTick));
        timeClock->Restart();
    }
};

} // namespace game
