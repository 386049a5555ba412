// Hands the player's drags to whoever turns the hunter in this node. After the battle's end nobody hears
// them.
#pragma once

#include <functional>

#include "game/battle/BattleHuntUICtrl.h"

namespace game {

class DragCtrl : public BattleHuntUICtrl {
  public:
    using OnDrag = std::function<void(Vector3)>; // pixels since the last one
    using OnUp = std::function<void(Vector2)>;

    bool CanOperate = true;
    void RegisterScroll(OnDrag drag, OnUp up);
    void UnRegisterScroll() { RegisterScroll(nullptr, nullptr); }
    void ScrollDrag(Vector3 way) const;
    void ScrollDragUp(Vector2 at) const;

    void OnNextEvent(const NodeInfo* last, const NodeInfo& node) override;
    void OnTaskResult(bool) override { UnRegisterScroll(); }
    void OnExit(OutGameStation station) override;

  private:
    OnDrag scrollDragEvent;
    OnUp scrollDragUpEvent;
};

} // namespace game
