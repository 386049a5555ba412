// Sets the floor, light and camera for what the viewer shows: a model on a floor in soft light, or a whole
// land as the hunter sees it.
#pragma once

#include <memory>
#include <string>

#include "engine/animation/AnimationClip.h"
#include "engine/render/Camera.h"

namespace viewer {

class Stage {
  public:
    Stage();

    // Adjusts camera, floor and light to the object. `timeOfDay` chooses a land's light; empty = the
    // first one.
    void Show(engine::Ref<engine::SceneObject> object, const std::string& timeOfDay);

    // Turns the camera to "front", "right", "back", "left", "above", or to degrees to the right of the front
    // and above the floor: "35,12". For a land, this is the direction in which the hunter looks. Returns
    // false if the text is something else.
    bool LookFrom(const std::string& direction);
    void StandAt(engine::Vector3 position); // for a land, relative to its origin, in metres
    void SetFieldOfView(float degrees) { camera_->fieldOfView = degrees; }

    // ---- Controls of the viewer's window ----
    void Turn(engine::Vector2 degrees);
    void Zoom(float factor);
    void Walk(engine::Vector3 metres); // in the camera's directions
    const std::string& NextTimeOfDay();

  private:
    void PlaceCamera();
    void CreateFloor(float objectSize);

    engine::Ref<engine::SceneObject> shownObject_;
    engine::Ref<engine::Camera> camera_;
    std::vector<std::string> timesOfDay_; // empty for a single model
    std::string currentTimeOfDay_;
    // The centre of the model, around which the camera turns. For a land, how far the camera is from where
    // hunters stand.
    engine::Vector3 cameraAnchor_{0};
    float cameraDistance_ = 5, cameraAzimuth_ = 35, cameraElevation_ = 12; // in metres and degrees
};

} // namespace viewer
