// The 3D hunting ground behind the menu. It looks the same as in the hunt. The light depends on the time of
// day on the device.
#pragma once

#include <map>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/render/Camera.h"
#include "engine/ui/RawImage.h"
#include "game/core/Common.h"

namespace game {

class LivingGround : public Component {
  public:
    Ref<RawImage> Now, Before;

    void Show(const std::string& groundName); // for example "ground_1"; slides in over the previous ground

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnUpdate() override;

    REFLECT(LivingGround, Component, Now, Before)

  private:
    void SwitchToGround(Ref<SceneObject> newGround);
    void StartScene();
    void StopScene();
    void ReloadGround();
    Routine PlayAnimals(Ref<SceneObject> ground);

    std::string requestedGroundName_;
    std::map<std::string, Ref<SceneObject>> grounds_; // loaded grounds, by name
    Ref<SceneObject> currentGround_;
    Ref<Camera> camera_;
    std::shared_ptr<RenderTexture> picture_;
    RoutineHandle animalRoutine_;
    int undrawnFrames_ = 0; // frames since the picture was last drawn
};

} // namespace game
