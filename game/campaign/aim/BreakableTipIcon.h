// Marks what can be shot to pieces: a square that beats over it and, while the hunter looks through the
// scope, an arrow at the scope's edge towards what lies beyond.
//
//     BreakableTipIconController::RegistTipIcon(lamp->transform, {0, 0.5f, 0}); // whenever
#pragma once

#include <map>

#include "engine/frame/Tween.h"
#include "engine/ui/Image.h"
#include "game/ui/widgets/GameObjectPool.h"

namespace game {

class BreakableTipIcon : public engine::Component {
  public:
    Ref<Transform> redCube;
    Ref<Image> arrow;

    void Show(Ref<Transform> item, Vector3 offset); // in the target's own space
    void Clear() { item_ = nullptr; }
    void PlayAnim();
    void SetPos();

    void OnEnabled() override;
    void OnLateUpdate() override { SetPos(); }
    REFLECT(BreakableTipIcon, engine::Component, redCube, arrow)

  private:
    Ref<Transform> item_;
    Vector3 offset_{0};
};

class BreakableTipIconController {
  public:
    BreakableTipIconController(Ref<SceneObject> marker, Ref<SceneObject> parent);
    ~BreakableTipIconController(); // its markers go, and the targets wait for the next one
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
    static inline BreakableTipIconController* instance = nullptr;
    GameObjectPool pool;
};

// Floats a little above a bird that the hunter sent out.
class EagleIcon : public engine::Component {
  public:
    void Show(Ref<Transform> target);
    void Hide() { object->SetActive(false); }
    void OnLateUpdate() override;
    REFLECT(EagleIcon, engine::Component)

  private:
    Ref<Transform> target_;
};

} // namespace game
