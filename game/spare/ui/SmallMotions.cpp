#include "game/spare/ui/SmallMotions.h"

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/UiTweens.h"

namespace game {

REGISTER_COMPONENT(UIShakeTools)
REGISTER_COMPONENT(RotateZ)
REGISTER_COMPONENT(ItemAutoDestroy)
REGISTER_COMPONENT(TweenControl)

void UIShakeTools::OnEnabled() {
    Shake();
}

void UIShakeTools::SetRangeSpeed(float newRange, float newSpeed) {
    range = newRange;
    speed = newSpeed;
}

void UIShakeTools::Shake() {
    if (!ShakeOnEnable) return;
    tweener.Kill(); // disabling this component doesn't stop the tween
    Ref<RectTransform> rect = RectOf(object);
    Vector2 target = initialPos + Vector2(Random::Float(-range / 2, range / 2), Random::Float(0, range));
    float seconds = speed > 0 ? glm::length(target - rect->AnchoredPosition()) / speed : 0;
    tweener = TweenAnchoredPosition(rect, target, seconds).OnComplete([self = Ref<UIShakeTools>(this)] {
        if (self) self->Shake();
    });
}

void UIShakeTools::StopShake() {
    tweener.Kill();
}

void RotateZ::OnUpdate() {
    float angle = ToEuler(transform->Rotation()).z;
    transform->SetLocalRotation(AngleAxis(angle + speed * Time::dt, kForward));
}

void ItemAutoDestroy::OnUpdate() {
    time += Time::dt;
    if (time < DestroyTime) return;
    time = 0;
    Destroy(object);
}

void TweenControl::OnStarted() {
    _Animations = object->All<TweenComponent>();
}

void TweenControl::SetTweenEnable(bool isMoving) {
    for (const Ref<TweenComponent>& tween : _Animations)
        if (isMoving) {
            tween->Restart();
        } else {
            tween->Complete();
            tween->Pause();
        }
}

void TweenControl::OnUpdate() {
    const Ref<Renderer> renderer = Get<Renderer>();
    if (!renderer || renderer->WasSeen() == wasSeen_) return;
    wasSeen_ = !wasSeen_;
    _Cor.Cancel();
    if (!wasSeen_) return SetTweenEnable(true);
    _Cor = After(1, engine::Clock::Scaled, [self = Ref<TweenControl>(this)] {
        if (self) self->SetTweenEnable(false);
    });
}

} // namespace game
