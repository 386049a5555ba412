#include "game/ui/widgets/UIAnimationBase.h"

#include "engine/scene/SceneObject.h"

namespace game {

// So that windows open at normal speed while the game is paused or slowed down.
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
    if (!anyExists_) return;
    Sequence all;
    all.RealTime();
    for (const Ref<UIAnimationBase>& panel : window.AllBelow<UIAnimationBase>())
        if (auto opening = panel->PlayOpenAnimation()) all.Join(*opening);
}

} // namespace game
