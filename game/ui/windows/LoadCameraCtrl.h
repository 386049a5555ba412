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
    Ref<SceneObject> currentCamera; // none as long as no background scene is shown

    void HideCamera() {
        if (!currentCamera) return;
        currentCamera->SetActive(false);
        onHidden.Raise();
    }
    void DestroyCamera() { Destroy(std::exchange(currentCamera, nullptr)); }
    void CreateGlobalNPCAtStart() {}

    // ---- For campaign/: a whole scene behind the menu ----
    Mission* mainUiMisson = nullptr; // whose scene it is
    Event<> onHidden;                // the animals there go with the camera

    void LoadSceneInit(); // that of the chosen chapter, or of the first while the chosen one is being fetched
    void LoadSceneOutGame(Chapter* chapter, bool isHunter); // back from it, with the menu's music
    void LoadMoveCamera(SceneName name, bool isLoad);       // `isLoad`: the scene has none to stand in yet
    void ShowCamera();
    void ChangeLight(const LevelInfo& level, bool changeSkyBox);
    void SetSun();
};

} // namespace game
