// A camera of the hunter that can zoom. A new zoom replaces the one that is running.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "game/world/Watched.h"

namespace game {

class BattleCamera : public Component {
  public:
    float normalFov = 60; // degrees, without zoom
    Ref<Camera> camera;
    Watched<float> cameraFov; // current field of view; the marks in the campaign's scope follow it

    // Zooms to `targetFov` degrees; at once if `seconds` is no longer than a frame.
    void FovForwardHunt(float seconds, float targetFov, bool realTime);
    void Reset();                 // back to `normalFov` at once
    void HideZoom(bool isHidden); // shows the view without zoom, while `cameraFov` keeps its value
    void ExitGame() { zoomTween_.Kill(); }

    void OnCreated() override;

    REFLECT(BattleCamera, Component, normalFov, camera)

  private:
    void SetFov(float degrees);
    Tween zoomTween_;
    bool isZoomSuspended_ = false;
};

class PlayerCamera : public BattleCamera { // draws the hands and the rifle
  public:
    REFLECT(PlayerCamera, BattleCamera)
};

class EnvironCamera : public BattleCamera { // draws the world; its field of view is the scope's zoom
  public:
    REFLECT(EnvironCamera, BattleCamera)
};

} // namespace game
