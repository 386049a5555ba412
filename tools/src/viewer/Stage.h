// Where the viewer puts what it shows: a model on a floor in soft light, or a whole place seen from where its
// hunter stands.
#pragma once

#include <memory>
#include <string>

#include "engine/animation/AnimationClip.h"
#include "engine/render/Camera.h"

namespace viewer {

class Stage {
  public:
    Stage();

    // Finds out what it is and sets camera, floor and light to it.
    void Show(engine::Ref<engine::SceneObject> shown, const std::string& timeOfDay);

    // "front", "right", "back", "left", "above", or degrees to the right of front and above the floor:
    // "35,12". For a place: where to look from its stand.
    bool LookFrom(const std::string& direction);
    void StandAt(engine::Vector3 metres); // in a place, from its origin
    void SetFieldOfView(float degrees) { camera_->fieldOfView = degrees; }

    // ---- By hand ----
    void Turn(engine::Vector2 degrees);
    void Zoom(float factor);
    void Walk(engine::Vector3 metres); // in the camera's directions
    const std::string& NextTimeOfDay();

  private:
    void PlaceCamera();
    void MakeFloor(float size);

    engine::Ref<engine::SceneObject> shown_;
    engine::Ref<engine::Camera> camera_;
    std::vector<std::string> timesOfDay_; // none for a single model
    std::string timeOfDay_;
    engine::Vector3 centre_{0};
    float distance_ = 5, azimuth_ = 35, height_ = 12;
};

} // namespace viewer
