// Lies over a cut scene and goes with its end. Its button, or the key for back, ends the scene.
#pragma once

#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class AnimatorObject;

class UISkip : public UIViewBase {
  public:
    Ref<UIBtnBase> skipBtn;
    static void OpenFor(Ref<AnimatorObject> scene);

    void OnClickSkip();
    void OnChildStart() override;
    void OnPhysicalBack() override { OnClickSkip(); }

    REFLECT(UISkip, UIViewBase, skipBtn)

  private:
    static Routine CloseAfter(Ref<AnimatorObject> scene);
    static inline Ref<AnimatorObject> latest_;
};

} // namespace game
