#include "game/ui/widgets/UIAnimationBase.h"

#include "engine/scene/SceneObject.h"

namespace game {

// So that windows open at normal speed while the game is paused or slowed down.
static std::optional<Sequence> InRealTime(std::optional<Sequence> animation) {
    if (animation) animation->RealTime();
    return animation;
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
    if (!hasInstances_) return;
    Sequence openAnimations;
    openAnimations.RealTime();
    for (const Ref<UIAnimationBase>& panel : window.AllBelow<UIAnimationBase>())
        if (auto animation = panel->PlayOpenAnimation()) openAnimations.Join(*animation);
}

} // namespace game
