// Passes the player's drags to the code that turns the hunter in this node. Ignores drags after the battle.
#pragma once

#include <functional>

#include "game/battle/BattleHuntUICtrl.h"

namespace game {

class DragCtrl : public BattleHuntUICtrl {
  public:
    using OnDrag = std::function<void(Vector3)>; // pixels since the last event
    using OnUp = std::function<void(Vector2)>;

    bool CanOperate = true;
    void RegisterScroll(OnDrag onDrag, OnUp onUp);
    void UnRegisterScroll() { RegisterScroll(nullptr, nullptr); }
    void ScrollDrag(Vector3 drag) const;
    void ScrollDragUp(Vector2 delta) const;

    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnTaskResult(bool) override { UnRegisterScroll(); }
    void OnExit(OutGameStation exitReason) override;

  private:
    OnDrag scrollDragEvent;
    OnUp scrollDragUpEvent;
};

} // namespace game
