// The cover that hides a long change behind it. Who opens it must close it: it leaves with its last opener.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "game/core/Common.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

class UILoading : public engine::Component {
  public:
    Ref<SceneObject> loadingAnim;

    void Open(bool showLoding); // fades in; true: with the moving sign
    void OpenWithoutAnim(bool showLoding);
    // After `minTime` real seconds, if nobody else holds it; the callback runs when it begins to fade. A
    // close that leaves it up drops its callback.
    void Close(float minTime, Action callback);

    REFLECT(UILoading, engine::Component, loadingAnim)

  private:
    Routine CloseLoading(float minTime, Action callback);
    Ref<CanvasGroup> Begin(); // shown, nothing fading or closing
    void Opened(bool showLoding);

    int m_loadingCache = 0;
    Tween tween;
    RoutineHandle closeCoroutine;
};

} // namespace game
