// A camera of the hunter's that zooms: the last zoom asked for takes the place of any that still runs.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "game/world/Watched.h"

namespace game {

class BattleCamera : public Component {
  public:
    float normalFov = 60; // degrees, at rest
    Ref<Camera> camera;
    Watched<float> cameraFov; // what a zoom has come to; rulers follow it

    // At once when `seconds` is no longer than a frame.
    void FovForwardHunt(float seconds, float target, bool realTime);
    void Reset();              // as at rest, at once
    void HideZoom(bool hides); // shows the view as at rest, however close a zoom has come
    void ExitGame() { zoom_.Kill(); }

    void OnCreated() override;

    REFLECT(BattleCamera, Component, normalFov, camera)

  private:
    void SetFov(float degrees);
    engine::Tween zoom_;
    bool hidesZoom_ = false;
};

class PlayerCamera : public BattleCamera { // sees hands and rifle
  public:
    REFLECT(PlayerCamera, BattleCamera)
};

class EnvironCamera : public BattleCamera { // sees the world: its field of view is the scope's zoom
  public:
    REFLECT(EnvironCamera, BattleCamera)
};

} // namespace game
