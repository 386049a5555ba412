// A bar that flashes the part that was just lost, and the effects around such a bar.
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/core/Common.h"

namespace game {
namespace {

// The part of a bar between two values: an image that reaches from one to the other.
class RangeSlider : public Component {
  public:
    Ref<Image> fill;
    void ShowRange(float start, float end) {
        RectTransform& rect = *RectOf(fill->object);
        rect.SetAnchors({start, 0}, {end, 1});
        rect.SetOffsets(Vector2(0), Vector2(0));
    }
    REFLECT(RangeSlider, Component, fill)
};
REGISTER_COMPONENT(RangeSlider)

class SliderValueChange : public Component {
  public:
    Ref<Slider> mainSlider;
    Ref<RangeSlider> secondSlider; // shows the part that was lost
    Color color{1};
    float whiteShowTime = 0, whiteHideTime = 0, sizeChangeTime = 0;
    Ease whiteShowEase{}, whiteHideEase{}, sizeChangeEase{};
    Vector3 endSize{1};
    float currentValue = 0, lastValue = 0; // `lastValue`: before the current change

    void OnEnabled() override {
        secondSlider->fill->color = kTransparent;
        lastValue = mainSlider->Value();
    }
    void ChangeValue(float value) { // shows the value, and flashes the part that was lost
        currentValue = glm::clamp(value, 0.0f, 1.0f);
        SetValue();
        secondSlider->ShowRange(glm::min(currentValue, lastValue), lastValue);
        ValueMinusTween();
        lastValue = currentValue;
    }
    void SetValue() { mainSlider->SetValue(currentValue); } // shows `currentValue`
    void ResetValue() { currentValue = lastValue = 1; }     // doesn't move the bar
    void ValueMinusTween() {                                // flashes the lost part
        ResetWhiteBar(); // otherwise the end of the last flash would end this one
        const Ref<Image> flashImage = secondSlider->fill;
        flashImage->color = color;
        sizeTween_ = TweenScale(flashImage->transform, endSize, sizeChangeTime).Eased(sizeChangeEase);
        Sequence flash;
        flash.Append(TweenColor(flashImage, Color(1), whiteShowTime).Eased(whiteShowEase))
            .Append(TweenColor(flashImage, kTransparent, whiteHideTime).Eased(whiteHideEase))
            .Target(this)
            .OnComplete([this] { ResetWhiteBar(); });
        flashTween_ = flash;
    }
    void ResetWhiteBar() { // ends the flash and hides the lost part
        flashTween_.Kill();
        sizeTween_.Kill();
        secondSlider->fill->color = kTransparent;
        secondSlider->fill->transform->SetLocalScale(Vector3(1));
    }
    REFLECT(SliderValueChange, Component, mainSlider, secondSlider, color, whiteShowTime, whiteHideTime,
            sizeChangeTime, whiteShowEase, whiteHideEase, sizeChangeEase, endSize, ChangeValue, SetValue,
            ResetValue)

  private:
    static constexpr Color kTransparent{0, 0, 0, 0};
    Tween flashTween_, sizeTween_;
};
REGISTER_COMPONENT(SliderValueChange)

class ShieldBarAnimation : public Component {
  public:
    Ref<SceneObject> emptyEff, brokenEff, hurtEff, chargeEff;

    void OnStarted() override { valueChange = Get<SliderValueChange>(); }
    void PlayOrHideEmptyEff(bool isShown) { emptyEff->SetActive(isShown); }
    void PlayOrHideBrokenEff(bool isShown) { brokenEff->SetActive(isShown); }
    void PlayOrHideHurtEff(bool isShown) { hurtEff->SetActive(isShown); }
    void PlayOrHideChargeEff(bool isShown) { chargeEff->SetActive(isShown); }
    void FillShieldBar() { // shows the current value, despite its name
        if (valueChange) valueChange->SetValue();
    }
    REFLECT(ShieldBarAnimation, Component, emptyEff, brokenEff, hurtEff, chargeEff, PlayOrHideEmptyEff,
            PlayOrHideBrokenEff, PlayOrHideHurtEff, PlayOrHideChargeEff, FillShieldBar)

  private:
    Ref<SliderValueChange> valueChange; // the shield's bar, on the same object
};
REGISTER_COMPONENT(ShieldBarAnimation)

} // namespace
} // namespace game
