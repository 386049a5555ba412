// Flies through the views of a place, on and on: the eye behind the menu.
#pragma once

#include <string>
#include <vector>

#include "engine/assets/DataObject.h"
#include "engine/frame/Tween.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class CameraMoveConfig : public engine::DataObject {
  public:
    struct CameraInfo { // one view; the next begins where its own numbers say
        Vector3 positionFrom{0}, positionTo{0}, rotationFrom{0}, rotationTo{0};
        float moveTime = 1, cameraView = 60; // seconds, degrees
        REFLECT(CameraInfo, void, positionFrom, positionTo, rotationFrom, rotationTo, moveTime, cameraView)
    };
    struct SceneInfo {
        std::string sceneName; // of a scene, or of the place that the camera stands in
        std::vector<CameraInfo> cameraInfo;
        REFLECT(SceneInfo, void, sceneName, cameraInfo)
    };
    std::vector<SceneInfo> sceneInfo;
    REFLECT(CameraMoveConfig, void, sceneInfo)
};

class CameraMove : public engine::Component {
  public:
    std::shared_ptr<CameraMoveConfig> config;
    engine::Tween tweener, tweenerRotate;

    void Refresh(); // begins with the first view of the place that is there; of several, the last one's
    void PlayMove(int scene, int view);
    void PlayRotate(int scene, int view);

    void OnEnabled() override; // from where it stood
    void OnStarted() override { Refresh(); }
    void OnDisabled() override;

    REFLECT(CameraMove, engine::Component, config)

  private:
    bool IsThere(const std::string& scene) const;
};

} // namespace game
