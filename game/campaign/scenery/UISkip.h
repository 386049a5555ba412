// The window over a cut scene. Its button, or the back key, skips the scene. It closes when the scene ends.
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
    static Routine CloseWhenOver(Ref<AnimatorObject> scene);
    static inline Ref<AnimatorObject> latestCutScene_;
};

} // namespace game
