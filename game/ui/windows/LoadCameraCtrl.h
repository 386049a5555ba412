// The camera of the menu's background scene.
#pragma once

#include "engine/scene/World.h"
#include "game/core/Singleton.h"

namespace game {

class LoadCameraCtrl : public Singleton<LoadCameraCtrl> {
  public:
    Ref<SceneObject> currentCamera; // none as long as no background scene is shown

    void HideCamera() {
        if (currentCamera) currentCamera->SetActive(false);
    }
    void DestroyCamera() { Destroy(std::exchange(currentCamera, nullptr)); }
    void CreateGlobalNPCAtStart() {}
};

} // namespace game
