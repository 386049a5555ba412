// The side of a battle that knows who hears a finger on the field: usually whoever turns the hunter.
#pragma once

#include <functional>

#include "game/battle/BattleController.h"

namespace game {

class BattleFireCtrl : public IBattleCtrl {
  public:
    using Drag = std::function<void(Vector3)>;
    using DragUp = std::function<void(Vector2)>;
    Drag RotateRole; // who turns the hunter puts both here
    DragUp OnScrollDragUp;

    Drag scrollDragEvent;
    DragUp scrollDragUpEvent;
    std::function<void()> scrollDragDownEvent;

    bool MutePlayerFire() const { return mutePlayerFire_; }
    void MutePlayerFire(bool mute) { SwitchMutePlayerFire(mutePlayerFire_ = mute); }
    void SwitchMutePlayerFire(bool mute) { mute ? UnRegisterPlayerScroll() : RegisterPlayerScroll(); }
    void RegisterPlayerScroll() { RegisterScroll(RotateRole, OnScrollDragUp); }
    void UnRegisterPlayerScroll() { RegisterScroll(nullptr, nullptr); }
    void RegisterScroll(Drag drag, DragUp up) {
        scrollDragEvent = std::move(drag);
        scrollDragUpEvent = std::move(up);
    }
    void UnRegisterScroll(const Drag&, const DragUp&) { UnRegisterPlayerScroll(); } // whoever it was

    void OnNextEvent(const NodeInfo*, const NodeInfo&) override { RegisterPlayerScroll(); }
    void OnExit(OutGameStation) override { UnRegisterPlayerScroll(); }

  private:
    bool mutePlayerFire_ = false;
};

} // namespace game
