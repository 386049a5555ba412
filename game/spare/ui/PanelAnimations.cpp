// Animations that open and close panels. All are made of the same few linear tweens.
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/widgets/UIAnimationBase.h"

namespace game {
namespace {

using Movement = std::optional<Sequence>;

// ---- The tweens ----

Tween FadeTo(Ref<CanvasGroup> group, float alpha, float seconds, float delay = 0) {
    return TweenAlpha(group, alpha, seconds).Delay(delay).Eased(Ease::Linear);
}
Tween FadeTo(Ref<Image> image, float alpha, float seconds, float delay = 0) {
    return TweenAlpha(Ref<Graphic>(image), alpha, seconds).Delay(delay).Eased(Ease::Linear);
}
Tween ResizeTo(Ref<RectTransform> rect, Vector2 size, float seconds) {
    return TweenSize(rect, size, seconds).Eased(Ease::Linear);
}
Tween ScaleTo(Ref<SceneObject> node, float scale, float seconds) {
    return TweenScale(node->transform, scale, seconds).Eased(Ease::Linear);
}
void SetScale(const Ref<SceneObject>& node, float scale) {
    node->transform->SetLocalScale(Vector3(scale));
}
Sequence SequenceAfter(float delay) {
    Sequence sequence;
    sequence.AppendInterval(delay);
    return sequence;
}
Color White(float alpha) {
    return {1, 1, 1, alpha};
}
Color Black(float alpha) {
    return {0, 0, 0, alpha};
}

// ---- Fading and scaling ----

class FadeAnimation : public UIAnimationBase {
  public:
    REFLECT(FadeAnimation, UIAnimationBase)

  private:
    void Init() override { canvasGroup = object->GetOrAdd<CanvasGroup>(); }
    Movement GetOpenAnimation() override {
        canvasGroup->alpha = 0;
        return SequenceAfter(OpenPreDelay).Append(FadeTo(canvasGroup, 1, 0.4f));
    }
    Movement GetCloseAnimation() override {
        canvasGroup->alpha = 1;
        return SequenceAfter(ClosePreDelay).Append(FadeTo(canvasGroup, 0, 0.4f));
    }
    Ref<CanvasGroup> canvasGroup;
};
REGISTER_COMPONENT(FadeAnimation)

class ScaleAnimation : public UIAnimationBase {
  public:
    Ref<SceneObject> Content;
    Curve curve{{0, 0}, {1, 1}};
    REFLECT(ScaleAnimation, UIAnimationBase, Content, curve)

  private:
    void Init() override { canvasGroup = object->GetOrAdd<CanvasGroup>(); }
    Movement GetOpenAnimation() override {
        canvasGroup->alpha = 0;
        SetScale(Content, 0);
        return SequenceAfter(OpenPreDelay)
            .Append(FadeTo(canvasGroup, 1, 0.2f))
            .Join(ScaleTo(Content, 1, 0.2f).Eased(curve));
    }
    Movement GetCloseAnimation() override {
        canvasGroup->alpha = 1;
        return SequenceAfter(ClosePreDelay)
            .Append(FadeTo(canvasGroup, 0, 0.2f))
            .Join(ScaleTo(Content, 1.2f, 0.2f));
    }
    Ref<CanvasGroup> canvasGroup;
};
REGISTER_COMPONENT(ScaleAnimation)

class OnlyScaleAnimation : public UIAnimationBase {
  public:
    Ref<SceneObject> Content;
    Curve curve{{0, 0}, {1, 1}};
    float time = 0; // seconds
    bool ImmediatilyShow = false;
    REFLECT(OnlyScaleAnimation, UIAnimationBase, Content, curve, time, ImmediatilyShow)

  private:
    Movement GetOpenAnimation() override {
        SetScale(Content, ImmediatilyShow ? 1 : 0);
        if (ImmediatilyShow) return {};
        return SequenceAfter(OpenPreDelay).Join(ScaleTo(Content, 1, time).Eased(curve));
    }
    Movement GetCloseAnimation() override {
        return SequenceAfter(ClosePreDelay).Join(ScaleTo(Content, 0, time));
    }
};
REGISTER_COMPONENT(OnlyScaleAnimation)

// ---- A mask that sweeps across. The mask is hidden, but its animation still takes time ----

class MaskAnimation : public UIAnimationBase {
  public:
    float maskFade = 0; // the mask's opacity when the panel has closed
    REFLECT(MaskAnimation, UIAnimationBase, maskFade)

  private:
    void Init() override {
        maskImage = object->Child("Mask_Black")->Get<Image>();
        maskImage->object->SetActive(false);
    }
    Movement GetOpenAnimation() override {
        maskImage->color = Black(0);
        return SequenceAfter(OpenPreDelay).Join(FadeTo(maskImage, 0, 0.2f, 0.2f));
    }
    Movement GetCloseAnimation() override {
        return SequenceAfter(ClosePreDelay).Join(FadeTo(maskImage, maskFade, 0.2f));
    }
    Ref<Image> maskImage;
};
REGISTER_COMPONENT(MaskAnimation)

// "Main" appears while "Mask" grows to its size along one axis.
class Block : public UIAnimationBase {
  public:
    Block(int sizeAxis, float seconds) : TotalTime(seconds), axis(sizeAxis) {}
    float TotalTime;
    REFLECT(Block, UIAnimationBase, TotalTime)

  private:
    void Init() override {
        mainCanvasGroup = object->Child("Main")->GetOrAdd<CanvasGroup>();
        maskImage = object->Child("Mask")->Get<Image>();
        fullMaskSize = RectOf(maskImage->object)->SizeDelta();
        maskImage->object->SetActive(false);
    }
    Vector2 MaskSize(float length) const {
        Vector2 size = fullMaskSize;
        size[axis] = length;
        return size;
    }
    Movement GetOpenAnimation() override {
        const Ref<RectTransform> mask = RectOf(maskImage->object);
        mainCanvasGroup->alpha = 0;
        maskImage->color = White(WhiteMaskAlpha);
        mask->SetSizeDelta(MaskSize(0));
        return SequenceAfter(OpenPreDelay)
            .Append(ResizeTo(mask, fullMaskSize, TotalTime))
            .Join(FadeTo(maskImage, 0, TotalTime / 2, TotalTime / 2))
            .Join(FadeTo(mainCanvasGroup, 1, TotalTime));
    }
    Movement GetCloseAnimation() override {
        const Ref<RectTransform> mask = RectOf(maskImage->object);
        maskImage->color = White(0);
        mask->SetSizeDelta(fullMaskSize);
        return SequenceAfter(ClosePreDelay)
            .Append(ResizeTo(mask, MaskSize(0), TotalTime))
            .Join(FadeTo(maskImage, WhiteMaskAlpha, TotalTime / 2))
            .Join(FadeTo(mainCanvasGroup, 0, TotalTime / 2));
    }
    const int axis; // along which the mask grows: 0 = x, 1 = y
    Vector2 fullMaskSize{0};
    Ref<CanvasGroup> mainCanvasGroup;
    Ref<Image> maskImage;
};
class BlockAnimation : public Block {
  public:
    BlockAnimation() : Block(0, 0.4f) {}
    REFLECT(BlockAnimation, Block)
};
class BlockPopupAnimation : public Block {
  public:
    BlockPopupAnimation() : Block(1, 0.4f) {}
    REFLECT(BlockPopupAnimation, Block)
};
REGISTER_COMPONENT(BlockAnimation)
REGISTER_COMPONENT(BlockPopupAnimation)

class BottomAnimation : public UIAnimationBase {
  public:
    MaybeRef<RectTransform> ImageMask;
    Ref<CanvasGroup> BottomCanvasGroup;
    float FadeDelay = 0.2f, FadeTotaleTimer = 0.2f, MoveTotaleTimer = 0.4f;
    REFLECT(BottomAnimation, UIAnimationBase, ImageMask, BottomCanvasGroup, FadeDelay, FadeTotaleTimer,
            MoveTotaleTimer)

  private:
    void Init() override {
        if (!ImageMask) return;
        if (Ref<Image> image = ImageMask->object->Get<Image>()) image->color.a = WhiteMaskAlpha;
        ImageMask->object->SetActive(false);
    }
    Movement SweepAndFade(float delay, float startAlpha, float endAlpha, float fadeDelay) {
        BottomCanvasGroup->alpha = startAlpha;
        Sequence sequence = SequenceAfter(delay);
        if (ImageMask) {
            ImageMask->SetAnchoredX(0);
            const Vector2 endPosition{2 * RootCanvas::Width, ImageMask->AnchoredPosition().y};
            sequence.Append(
                TweenAnchoredPosition(ImageMask, endPosition, MoveTotaleTimer).Eased(Ease::Linear));
        }
        return sequence.Join(FadeTo(BottomCanvasGroup, endAlpha, FadeTotaleTimer, fadeDelay));
    }
    Movement GetOpenAnimation() override { return SweepAndFade(OpenPreDelay, 0, 1, FadeDelay); }
    Movement GetCloseAnimation() override { return SweepAndFade(ClosePreDelay, 1, 0, 0); }
};
REGISTER_COMPONENT(BottomAnimation)

// ---- Rows that rise one after the other ----

class FileBottomAnimation : public UIAnimationBase {
  public:
    Ref<Image> BottomBGImage;
    Ref<SceneObject> Content;
    REFLECT(FileBottomAnimation, UIAnimationBase, BottomBGImage, Content)

  private:
    Movement GetOpenAnimation() override {
        Sequence sequence = SequenceAfter(OpenPreDelay);
        sequence.Append(FadeTo(BottomBGImage, 1, 0.4f));
        int rowIndex = 0;
        for (SceneObject* row : Content->Children()) {
            if (!row->ActiveSelf()) continue;
            const Ref<CanvasGroup> group = row->GetOrAdd<CanvasGroup>();
            const Ref<RectTransform> rect = RectOf(row);
            group->alpha = 0;
            rect->SetAnchoredY(-200);
            Sequence rowSequence = SequenceAfter(static_cast<float>(rowIndex++) * 0.07f);
            rowSequence.Append(
                TweenAnchoredPosition(rect, {rect->AnchoredPosition().x, 0}, 0.2f).Eased(Ease::Linear));
            sequence.Join(rowSequence.Join(FadeTo(group, 1, 0.2f)));
        }
        return sequence;
    }
    Movement GetCloseAnimation() override {
        Sequence sequence = SequenceAfter(ClosePreDelay);
        sequence.Append(FadeTo(BottomBGImage, 0, 0.4f));
        for (SceneObject* row : Content->Children())
            if (row->ActiveSelf()) sequence.Join(FadeTo(row->GetOrAdd<CanvasGroup>(), 0, 0.4f));
        return sequence;
    }
};
REGISTER_COMPONENT(FileBottomAnimation)

// ---- Popups: unfold from a line, and close like a bursting bubble ----

class Unfolding : public UIAnimationBase {
  public:
    Ref<SceneObject> ScaleContent;
    Ref<RectTransform> ContentRect;
    Vector2 contentSize{0}; // 0, 0 = the size in the template
    MaybeRef<Image> MaskImage;
    REFLECT(Unfolding, UIAnimationBase, ScaleContent, ContentRect, contentSize, MaskImage)

  protected:
    void Init() override {
        if (contentSize == Vector2(0)) contentSize = ContentRect->SizeDelta();
        if (MaskImage) MaskImage->object->SetActive(false);
    }
};

class Bubble : public Unfolding {
  public:
    Ref<CanvasGroup> ContentCanvasGroup;
    float CloseScaleTime1 = 0.05f, CloseScaleTime2 = 0.1f, CloseFadeTime = 0.1f;
    REFLECT(Bubble, Unfolding, ContentCanvasGroup, CloseScaleTime1, CloseScaleTime2, CloseFadeTime)

  protected:
    void ShowContent() {
        SetScale(ScaleContent, 1);
        ContentRect->SetSizeDelta(contentSize);
        ContentCanvasGroup->alpha = 1;
    }
    Movement BurstContent(const Ref<Image>& background) {
        Sequence sequence = SequenceAfter(ClosePreDelay);
        sequence.Append(ScaleTo(ScaleContent, 1.1f, CloseScaleTime1))
            .Join(FadeTo(ContentCanvasGroup, 0, CloseFadeTime));
        if (background) sequence.Join(FadeTo(background, 0, CloseFadeTime, 0.1f));
        return sequence.Append(ScaleTo(ScaleContent, 0.5f, CloseScaleTime2));
    }
};

class PopupAnimation : public Bubble {
  public:
    float POPWhiteMaskAlpha = 0.6f, OpenWidthTime = 0.2f, OpenHeightTime = 0.2f, OpenFadeDelay = 0.2f,
          OpenFadeTime = 0.2f;
    std::optional<Sequence> PlayOpenAnimation() override {
        if (ActiveOpen) return Bubble::PlayOpenAnimation();
        InitOnce();
        ShowContent();
        return {};
    }
    REFLECT(PopupAnimation, Bubble, POPWhiteMaskAlpha, OpenWidthTime, OpenHeightTime, OpenFadeDelay,
            OpenFadeTime)

  protected:
    Movement GetOpenAnimation() override { return UnfoldContent({}); }
    Movement GetCloseAnimation() override { return BurstContent(nullptr); }
    Sequence UnfoldContent(Sequence sequence) {
        ShowContent();
        ContentRect->SetSizeDelta({0, 10});
        if (MaskImage) MaskImage->color = White(POPWhiteMaskAlpha);
        sequence.AppendInterval(OpenPreDelay);
        sequence.Append(ResizeTo(ContentRect, {contentSize.x, 10}, OpenWidthTime))
            .Append(ResizeTo(ContentRect, contentSize, OpenHeightTime));
        if (MaskImage) sequence.Join(FadeTo(MaskImage, 0, OpenFadeTime, OpenFadeDelay));
        return sequence;
    }
};
REGISTER_COMPONENT(PopupAnimation)

class SilkItemAnimation : public PopupAnimation {
  public:
    MaybeRef<Image> SCE_Mask; // darkens what lies behind
    float SEC_MaskAlpha = 0.9f;
    REFLECT(SilkItemAnimation, PopupAnimation, SCE_Mask, SEC_MaskAlpha)

  private:
    Movement GetOpenAnimation() override {
        Sequence sequence;
        if (SCE_Mask) {
            // The background is black at once. The hidden `MaskImage` still fades before the popup unfolds.
            SCE_Mask->color = Black(1);
            if (MaskImage) sequence.Join(FadeTo(MaskImage, SEC_MaskAlpha, OpenFadeTime, OpenFadeDelay));
        }
        return UnfoldContent(sequence);
    }
    Movement GetCloseAnimation() override { return BurstContent(SCE_Mask); }
};
REGISTER_COMPONENT(SilkItemAnimation)

class BuyWeaponPartAnimation : public Bubble {
  public:
    MaybeRef<Image> BGMaskImage;
    std::optional<Sequence> PlayOpenAnimation() override { // ignores `ActiveOpen`
        InitOnce();
        return GetOpenAnimation();
    }
    REFLECT(BuyWeaponPartAnimation, Bubble, BGMaskImage)

  private:
    Movement GetOpenAnimation() override {
        ShowContent();
        if (!BGMaskImage) return {};
        BGMaskImage->color = Black(0);
        Sequence sequence;
        sequence.Append(FadeTo(BGMaskImage, 0.6f, 1)).RealTime(); // like all opening animations
        runingSequenece = sequence;
        return sequence;
    }
    Movement GetCloseAnimation() override {
        runingSequenece.Kill();
        return BurstContent(BGMaskImage);
    }
    Tween runingSequenece; // the opening animation
};
REGISTER_COMPONENT(BuyWeaponPartAnimation)

class WidthAnimation : public Unfolding {
  public:
    float ScaleWidth = 0.4f, DelayFade = 0.2f, FadeTime = 0.2f;
    REFLECT(WidthAnimation, Unfolding, ScaleWidth, DelayFade, FadeTime)

  private:
    Movement GetOpenAnimation() override {
        currentSequence.Kill();
        SetScale(ScaleContent, 1);
        ContentRect->SetSizeDelta({0, contentSize.y});
        Sequence sequence = SequenceAfter(OpenPreDelay);
        sequence.Append(ResizeTo(ContentRect, contentSize, ScaleWidth));
        if (MaskImage) {
            MaskImage->color = White(WhiteMaskAlpha);
            sequence.Join(FadeTo(MaskImage, 0, FadeTime, DelayFade));
        }
        currentSequence = sequence;
        return sequence;
    }
    Movement GetCloseAnimation() override {
        return SequenceAfter(ClosePreDelay).Append(ResizeTo(ContentRect, {0, contentSize.y}, ScaleWidth));
    }
    Tween currentSequence; // the opening animation
};
REGISTER_COMPONENT(WidthAnimation)

} // namespace
} // namespace game
