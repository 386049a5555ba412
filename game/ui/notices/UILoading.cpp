#include "game/ui/notices/UILoading.h"

#include "engine/frame/Routine.h"
#include "engine/render/Display.h"
#include "engine/scene/SceneObject.h"
#include "engine/services/Memory.h"
#include "engine/ui/UiTweens.h"
#include "game/core/Singleton.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(UILoading)

namespace {
constexpr float kLoadingFadeSeconds = 0.3f;

// Makes sure that there is enough free memory for loading a hunt. Called when the loading screen opens, and
// again when it closes, for the pictures that are loaded during the hunt.
void EnsureFreeMemory() {
    constexpr int kFreeMegabytes = 64;
    if (Display::Draws()) engine::PrepareMemory(kFreeMegabytes);
}

} // namespace

Ref<CanvasGroup> UILoading::StartOpening() {
    closeCoroutine.Stop();
    tween.Kill();
    auto group = object->GetOrAdd<CanvasGroup>();
    if (!object->ActiveSelf()) group->alpha = 0;
    object->SetActive(true);
    return group;
}

void UILoading::FinishOpening(bool showLoding) {
    UIController::Instance().isLoading = true;
    ++m_loadingCache;
    EnsureFreeMemory();
    if (showLoding) loadingAnim->SetActive(true);
}

void UILoading::Open(bool showLoding) {
    tween = TweenAlpha(StartOpening(), 1, kLoadingFadeSeconds).RealTime();
    FinishOpening(showLoding);
}

void UILoading::OpenWithoutAnim(bool showLoding) {
    StartOpening()->alpha = 1;
    FinishOpening(showLoding);
}

void UILoading::Close(float minTime, Action callback) {
    closeCoroutine.Stop();
    if (!UIController::Instance().isLoading) {
        if (callback) callback();
        return;
    }
    if (--m_loadingCache > 0) return;
    closeCoroutine = StartOnRoot(CloseLoading(minTime, std::move(callback)));
}

Routine UILoading::CloseLoading(float minTime, Action callback) {
    Ref<UILoading> self(this);
    EnsureFreeMemory();
    co_await RealSeconds(minTime);
    if (!self) co_return;
    tween.Kill();
    tween = TweenAlpha(object->GetOrAdd<CanvasGroup>(), 0, kLoadingFadeSeconds).RealTime().OnComplete([self] {
        if (self) self->object->SetActive(false);
    });
    UIController::Instance().isLoading = false;
    if (callback) Guarded("the callback of the loading screen", this, callback);
    loadingAnim->SetActive(false);
}

} // namespace game
