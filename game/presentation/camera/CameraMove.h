// Moves a camera through a list of views, over and over: the view behind the main screen.
#pragma once

#include <string>
#include <vector>

#include "engine/assets/DataObject.h"
#include "engine/frame/Tween.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class CameraMoveConfig : public DataObject {
  public:
    struct CameraInfo { // one view
        Vector3 positionFrom{0}, positionTo{0}, rotationFrom{0}, rotationTo{0};
        float moveTime = 1, cameraView = 60; // seconds, degrees
        REFLECT(CameraInfo, void, positionFrom, positionTo, rotationFrom, rotationTo, moveTime, cameraView)
    };
    struct SceneInfo {
        std::string sceneName; // name of a scene, or of a parent of the camera
        std::vector<CameraInfo> cameraInfo;
        REFLECT(SceneInfo, void, sceneName, cameraInfo)
    };
    std::vector<SceneInfo> sceneInfo;
    REFLECT(CameraMoveConfig, void, sceneInfo)
};

class CameraMove : public Component {
  public:
    std::shared_ptr<CameraMoveConfig> config;
    Tween tweener, tweenerRotate;

    // Starts with the first view of the entry in `config` whose scene is loaded. If the scenes of several
    // entries are loaded, uses the last of these entries.
    void Refresh();
    void PlayMove(int sceneIndex, int viewIndex);
    void PlayRotate(int sceneIndex, int viewIndex);

    void OnEnabled() override; // continues where it was paused
    void OnStarted() override { Refresh(); }
    void OnDisabled() override;

    REFLECT(CameraMove, Component, config)

  private:
    bool IsSceneLoaded(const std::string& sceneName) const;
};

} // namespace game
