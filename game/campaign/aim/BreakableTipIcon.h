// Marks breakable objects with a pulsing square. While the hunter looks through the scope, arrows at its edge
// point to the objects outside it.
//
//     BreakableTipIconController::RegistTipIcon(lamp->transform, {0, 0.5f, 0});
//
// This also works before there is a controller.
#pragma once

#include <map>

#include "engine/frame/Tween.h"
#include "engine/ui/Image.h"
#include "game/ui/widgets/GameObjectPool.h"

namespace game {

class BreakableTipIcon : public Component {
  public:
    Ref<Transform> redCube;
    Ref<Image> arrow;

    void Show(Ref<Transform> target, Vector3 offset); // `offset` is in the object's local space
    void Clear() { target_ = nullptr; }
    void PlayAnim();
    void SetPos();

    void OnEnabled() override;
    void OnLateUpdate() override { SetPos(); }
    REFLECT(BreakableTipIcon, Component, redCube, arrow)

  private:
    Ref<Transform> target_; // the marked object
    Vector3 markerOffset_{0};
};

class BreakableTipIconController {
  public:
    BreakableTipIconController(Ref<SceneObject> markerTemplate, Ref<SceneObject> parent);
    ~BreakableTipIconController(); // removes its markers; the next controller marks the same objects
    BreakableTipIconController(const BreakableTipIconController&) = delete;

    static void RegistTipIcon(Ref<Transform> target, Vector3 offset);
    static void UnRegistTipIcon(const Ref<Transform>& target);
    static void UnRegistAll();

  private:
    struct Target {
        Ref<Transform> transform;
        Vector3 offset;
        Ref<BreakableTipIcon> icon;
    };
    void AddIcon(Target& target);
    void RemoveIcon(Target& target);

    static inline std::vector<Target> targets;
    static inline BreakableTipIconController* instance = nullptr; // the current controller
    GameObjectPool pool;                                          // of markers
};

// Marks a bird that the hunter sent out, floating a little above it.
class EagleIcon : public Component {
  public:
    void Show(Ref<Transform> target);
    void Hide() { object->SetActive(false); }
    void OnLateUpdate() override;
    REFLECT(EagleIcon, Component)

  private:
    Ref<Transform> target_; // the marked bird
};

} // namespace game
