// Base classes for a battle whose level isn't a `LevelInfo`. The battle passes its level to all controllers
// that are derived from `OtherLevelCtrl`.
#pragma once

#include "game/battle/BattleController.h"

namespace game {

class IInfo {
  public:
    virtual ~IInfo() = default;
};
class ILevelInfo : public IInfo {};
class INodeInfo : public IInfo {};

class OtherLevelCtrl : public IBattleCtrl {
  public:
    using IBattleCtrl::OnNextEvent, IBattleCtrl::OnRestart, IBattleCtrl::StartBattle;
    virtual void StartBattle(const ILevelInfo&) {}
    virtual void OnRestart(const ILevelInfo&) {}
    virtual void OnNextEvent(const INodeInfo&) {}
};

class OtherLevelBattle : public BattleControllerBase {
  public:
    void StartBattle(const ILevelInfo& level) const {
        NotifyControllers([&](OtherLevelCtrl& ctrl) { ctrl.StartBattle(level); });
    }
    void OnRestart(const ILevelInfo& level) const {
        NotifyControllers([&](OtherLevelCtrl& ctrl) { ctrl.OnRestart(level); });
    }
    void OnNextEvent(const INodeInfo& node) const {
        NotifyControllers([&](OtherLevelCtrl& ctrl) { ctrl.OnNextEvent(node); });
    }

  private:
    template <class F>
    void NotifyControllers(const F& notify) const {
        for (const auto& ctrl : m_battleCtrl)
            if (auto* levelCtrl = dynamic_cast<OtherLevelCtrl*>(ctrl.get())) notify(*levelCtrl);
    }
};

} // namespace game
