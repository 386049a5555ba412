// Lies over a cut scene and goes with its end. Its button, or the key for back, ends the scene.
#pragma once

#include "game/ui/windows/UIViewBase.h"

namespace game {

class AnimatorObject;

class UISkip : public UIViewBase {
  public:
    static void OpenFor(Ref<AnimatorObject> scene);

    void OnPhysicalBack() override;

    REFLECT(UISkip, UIViewBase)

  private:
    static Routine CloseAfter(Ref<AnimatorObject> scene);
    static inline Ref<AnimatorObject> latest_;
};

} // namespace game
