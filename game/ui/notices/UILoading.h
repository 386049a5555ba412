// The loading screen. Every `Open` needs its own `Close`; the last one hides the screen.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class UILoading : public Component {
  public:
    Ref<SceneObject> loadingAnim;

    void Open(bool showLoding); // fades in; `showLoding` adds the animated sign
    void OpenWithoutAnim(bool showLoding);
    // Starts to fade out after `minTime` real seconds, and calls `callback` then, or at once if the screen
    // isn't open. If another caller still needs the screen, it stays open, and `callback` is never called.
    void Close(float minTime, Action callback);

    REFLECT(UILoading, Component, loadingAnim)

  private:
    Routine CloseLoading(float minTime, Action callback);
    Ref<CanvasGroup> StartOpening();     // shows the screen, and stops it from fading or closing
    void FinishOpening(bool showLoding); // counts the call, and frees memory

    int m_loadingCache = 0; // number of `Close` calls that are still due
    Tween tween;            // the running fade
    RoutineHandle closeCoroutine;
};

} // namespace game
