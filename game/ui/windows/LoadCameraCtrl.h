// The camera of the menu's background scene.
#pragma once

#include "engine/base/Event.h"
#include "engine/scene/World.h"
#include "game/core/SceneName.h"
#include "game/core/Singleton.h"

namespace game {

class Chapter;
class LevelInfo;
class Mission;

class LoadCameraCtrl : public Singleton<LoadCameraCtrl> {
  public:
    Ref<SceneObject> currentCamera; // null while no background scene is shown

    void HideCamera() {
        if (!currentCamera) return;
        currentCamera->SetActive(false);
        onHidden.Raise();
    }
    void DestroyCamera() { Destroy(std::exchange(currentCamera, nullptr)); }
    void CreateGlobalNPCAtStart() {}

    // ---- A whole scene behind the menu. Implemented in campaign/ ----
    Mission* mainUiMisson = nullptr; // the mission whose scene is shown
    Event<> onHidden;                // the camera was hidden; the scene's animals can be removed

    // Loads the current chapter's scene, or the first one's if the current one isn't downloaded.
    void LoadSceneInit();
    // Leaves the hunt's scene; `isHunter` = without the menu's music.
    void LoadSceneOutGame(Chapter* chapter, bool isHunter);
    // Creates a new camera. Unless `isLoad`, also puts it into the scene `sceneName`.
    void LoadMoveCamera(SceneName sceneName, bool isLoad);
    void ShowCamera();
    void ChangeLight(const LevelInfo& level, bool changeSkyBox);
    void SetSun();
};

} // namespace game
