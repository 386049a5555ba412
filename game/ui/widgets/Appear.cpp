#include "game/ui/widgets/Appear.h"

#include <algorithm>

#include "engine/frame/TweenComponent.h"
#include "engine/ui/UiTweens.h"

namespace game {

namespace {

bool PlaysWhenShown(const Ref<TweenComponent>& tween) {
    return tween->autoPlay && tween->loops != -1;
}

class Fader : public Component {
  public:
    void Show() {
        if (object->ActiveSelf() && !isHiding_) return;
        auto group = object->GetOrAdd<CanvasGroup>();
        bool wasHiding = isHiding_;
        StopHiding(*group);
        object->SetActive(true);
        const auto tweens = object->All<TweenComponent>();
        if (std::ranges::none_of(tweens, PlaysWhenShown)) {
            if (!wasHiding) group->alpha = 0;
            fade_ = TweenAlpha(group, 1, kFadeSeconds).RealTime();
        } else {
            group->alpha = 1;
        }
        for (const Ref<TweenComponent>& tween : object->AllBelow<TweenComponent>())
            if (PlaysWhenShown(tween)) tween->Restart();
    }

    void Hide() {
        if (!object->ActiveSelf() || isHiding_) return;
        if (!object->ActiveInScene()) return object->SetActive(false);
        isHiding_ = true;
        for (const Ref<TweenComponent>& tween : object->All<TweenComponent>())
            if (tween->property == "alpha") tween->Stop();
        auto group = object->GetOrAdd<CanvasGroup>();
        wasBlockingTouches_ = std::exchange(group->blocksTouches, false);
        fade_.Kill();
        fade_ =
            TweenAlpha(group, 0, kFadeSeconds).RealTime().OnComplete([this] { object->SetActive(false); });
    }

    // Also called when other code hides the object. That code may show it again, so it must be opaque then.
    void OnDisabled() override {
        if (!isHiding_) return;
        StopHiding(*object->Get<CanvasGroup>());
        object->Get<CanvasGroup>()->alpha = 1;
        // If a parent was hidden, this object is still active, and would reappear with the parent.
        object->SetActive(false);
    }

  private:
    void StopHiding(CanvasGroup& group) {
        fade_.Kill();
        if (std::exchange(isHiding_, false)) group.blocksTouches = wasBlockingTouches_;
    }

    static constexpr float kFadeSeconds = 0.15f;
    Tween fade_;
    bool isHiding_ = false, wasBlockingTouches_ = true;
};

} // namespace

void Appear(const Ref<SceneObject>& object, bool isShown) {
    if (!object) return;
    auto fader = object->GetOrAdd<Fader>();
    isShown ? fader->Show() : fader->Hide();
}

void FadeIn(const Ref<SceneObject>& row, size_t index) {
    constexpr float kFadeSeconds = 0.15f, kRowDelaySeconds = 0.035f;
    const float delay = kRowDelaySeconds * static_cast<float>(index);
    auto group = row->GetOrAdd<CanvasGroup>();
    Tweens::Kill(group);
    Tweens::Kill(row->transform);
    group->alpha = 0;
    row->transform->SetLocalScale(Vector3(0.92f));
    TweenAlpha(group, 1, kFadeSeconds).Delay(delay).RealTime();
    TweenScale(row->transform, 1, kFadeSeconds).Delay(delay).RealTime();
}

} // namespace game
