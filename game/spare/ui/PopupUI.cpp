#include "game/spare/ui/PopupUI.h"

namespace game {

REGISTER_COMPONENT(PopupWin)

UIPlay::UIPlay(UITweenType type, std::shared_ptr<RunTimeSequence> steps, OpenFlag flag, WinArgs arguments)
    : openFlag(flag), args(std::move(arguments)), tweenType(type), sequence_(std::move(steps)) {
    if (sequence_) sequence_->OnComplete([this] { Complete(); });
}

void UIPlay::Complete() {
    const Action call = std::exchange(onComplete, nullptr);
    Dispose();
    if (call) call();
}

void UIPlay::Dispose() {
    onComplete = nullptr;
    if (sequence_) sequence_->OnComplete(nullptr); // it may outlive this
    sequence_ = nullptr;
}

} // namespace game
