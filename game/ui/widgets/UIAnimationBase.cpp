#include "game/ui/widgets/animations/UIAnimationBase.h"

#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "engine/scene/SceneObject.h"
#include "game/core/RunTimeSequence.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

// Windows open as quickly while the game stands still.
static std::optional<Sequence> InRealTime(std::optional<Sequence> movement) {
    if (movement) movement->RealTime();
    return movement;
}

void UIAnimationBase::InitOnce() {
    if (!std::exchange(inited, true)) Init();
}

std::optional<Sequence> UIAnimationBase::PlayOpenAnimation() {
    if (!ActiveOpen) return {};
    InitOnce();
    return InRealTime(GetOpenAnimation());
}

std::optional<Sequence> UIAnimationBase::PlayCloseAnimation() {
    if (!ActiveClose) return {};
    InitOnce();
    return InRealTime(GetCloseAnimation());
}

void UIAnimationBase::OpenAll(const SceneObject& window) {
    if (!exist_) return;
    Sequence all;
    all.RealTime();
    for (const Ref<UIAnimationBase>& panel : window.AllBelow<UIAnimationBase>())
        if (auto opening = panel->PlayOpenAnimation()) all.Join(*opening);
}

void EnterAnimator(UIViewBase& window, std::shared_ptr<RunTimeSequence> sequence) {
    for (const Ref<TweenComponent>& tween : window.object->AllBelow<TweenComponent>())
        if (tween->loops != -1) tween->Restart();
    UIAnimationBase::OpenAll(*window.object);
    After(window.openAnimationTime, engine::Clock::Real, [sequence] { sequence->NextAction(); });
}

Routine EnterAnimatorCoroutine(std::shared_ptr<RunTimeSequence> sequence, float timer) {
    co_await RealSeconds(timer);
    sequence->NextAction();
}

} // namespace game
