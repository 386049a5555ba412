#include "game/campaign/aim/MoveFadeAimItem.h"

#include "engine/scene/SceneObject.h"
#include "game/presentation/sound/AudioController.h"

namespace game {

REGISTER_COMPONENT(MoveFadeAimItem)

void MoveFadeAimItem::ResetFromPosition() {
    fromPosition = RectOf(object)->AnchoredPosition();
}

void MoveFadeAimItem::ToPrePlayAnim() {
    tween.Kill();
    RectOf(object)->SetAnchoredPosition(fromPosition + offsetMove);
    object->GetOrAdd<CanvasGroup>()->alpha = 0;
}

void MoveFadeAimItem::ResetAnim() {
    tween.Kill();
    RectOf(object)->SetAnchoredPosition(fromPosition);
    object->GetOrAdd<CanvasGroup>()->alpha = 1;
}

void MoveFadeAimItem::PlayAnim() {
    SlideIn([] { AudioController::Instance().PlayOneShot(AudioName::UI_PanelOpen); });
}

void MoveFadeAimItem::SlideIn(std::function<void()> onStart) {
    ToPrePlayAnim();
    tween = Sequence();
    tween.Target(object).AppendInterval(delay);
    if (onStart) tween.AppendCall(std::move(onStart));
    tween.Append(TweenAlpha(object->Get<CanvasGroup>(), 1, animTime))
        .Join(TweenAnchoredPosition(object->Get<RectTransform>(), fromPosition, animTime))
        .RealTime();
}

} // namespace game
