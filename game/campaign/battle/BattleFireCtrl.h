// Battle controller that receives the player's drags from `DragCtrl`. Usually passes them on to `DragAim`,
// which turns the hunter. Ignores them while the player may not fire.
#pragma once

#include <functional>

#include "game/battle/BattleController.h"

namespace game {

class BattleFireCtrl : public IBattleCtrl {
  public:
    using Drag = std::function<void(Vector3)>;
    using DragUp = std::function<void(Vector2)>;
    Drag scrollDragEvent;
    DragUp scrollDragUpEvent;
    std::function<void()> scrollDragDownEvent;

    bool MutePlayerFire() const { return isFireForbidden_; }
    void MutePlayerFire(bool isMuted) { SwitchMutePlayerFire(isFireForbidden_ = isMuted); }
    void SwitchMutePlayerFire(bool isMuted) { isMuted ? UnRegisterPlayerScroll() : RegisterPlayerScroll(); }
    void RegisterPlayerScroll();
    void UnRegisterPlayerScroll() { RegisterScroll(nullptr, nullptr); }
    void RegisterScroll(Drag onDrag, DragUp onUp) {
        scrollDragEvent = std::move(onDrag);
        scrollDragUpEvent = std::move(onUp);
    }
    void UnRegisterScroll(const Drag&, const DragUp&) { UnRegisterPlayerScroll(); } // removes any listener

    void OnNextEvent(const NodeInfo* previousNode, const NodeInfo& node) override;
    void OnExit(OutGameStation) override { UnRegisterPlayerScroll(); }

  private:
    bool isFireForbidden_ = false; // the player may not fire
};

} // namespace game
