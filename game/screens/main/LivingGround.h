// The hunting ground behind the menu: the same land as in the hunt, at the hour of the player's clock.
#pragma once

#include <map>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/render/Camera.h"
#include "engine/ui/RawImage.h"
#include "game/core/Common.h"

namespace game {

class LivingGround : public engine::Component {
  public:
    Ref<engine::RawImage> Now, Before;

    void Show(const std::string& ground); // "ground_1"; another one glides in

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnUpdate() override;

    REFLECT(LivingGround, engine::Component, Now, Before)

  private:
    void Enter(Ref<SceneObject> place);
    void Wake();
    void Leave();
    void Renew();
    Routine LetPass(Ref<SceneObject> place);

    std::string wanted_;
    std::map<std::string, Ref<SceneObject>> places_; // that have come, by name
    Ref<SceneObject> place_;
    Ref<engine::Camera> eye_;
    std::shared_ptr<engine::RenderTexture> picture_;
    RoutineHandle passing_;
    int undrawn_ = 0; // frames since it was last drawn
};

} // namespace game
