#include "game/spare/ui/PopupUI.h"

#include "engine/frame/Timers.h"
#include "engine/frame/TweenComponent.h"
#include "game/ui/widgets/UIAnimationBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

REGISTER_COMPONENT(PopupWin)

UIPlay::UIPlay(UITweenType type, std::shared_ptr<RunTimeSequence> steps, OpenFlag flag, WinArgs arguments)
    : openFlag(flag), args(std::move(arguments)), tweenType(type), sequence_(std::move(steps)) {
    if (sequence_) sequence_->OnComplete([this] { Complete(); });
}

void UIPlay::Complete() {
    const Action callback = std::exchange(onComplete, nullptr);
    Dispose();
    if (callback) callback();
}

void UIPlay::Dispose() {
    onComplete = nullptr;
    if (sequence_) sequence_->OnComplete(nullptr); // the sequence may outlive this object
    sequence_ = nullptr;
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
