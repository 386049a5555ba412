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

Tween Fade(Ref<CanvasGroup> group, float to, float seconds, float delay = 0) {
    return TweenAlpha(group, to, seconds).Delay(delay).Eased(Ease::Linear);
}
Tween Fade(Ref<Image> image, float to, float seconds, float delay = 0) {
    return TweenAlpha(Ref<Graphic>(image), to, seconds).Delay(delay).Eased(Ease::Linear);
}
Tween Size(Ref<RectTransform> rect, Vector2 to, float seconds) {
    return TweenSize(rect, to, seconds).Eased(Ease::Linear);
}
Tween Scale(Ref<SceneObject> node, float to, float seconds) {
    return TweenScale(node->transform, to, seconds).Eased(Ease::Linear);
}
void SetScale(const Ref<SceneObject>& node, float scale) {
    node->transform->SetLocalScale(Vector3(scale));
}
Sequence After(float pause) {
    Sequence made;
    made.AppendInterval(pause);
    return made;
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
        return After(OpenPreDelay).Append(Fade(canvasGroup, 1, 0.4f));
    }
    Movement GetCloseAnimation() override {
        canvasGroup->alpha = 1;
        return After(ClosePreDelay).Append(Fade(canvasGroup, 0, 0.4f));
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
        return After(OpenPreDelay)
            .Append(Fade(canvasGroup, 1, 0.2f))
            .Join(Scale(Content, 1, 0.2f).Eased(curve));
    }
    Movement GetCloseAnimation() override {
        canvasGroup->alpha = 1;
        return After(ClosePreDelay).Append(Fade(canvasGroup, 0, 0.2f)).Join(Scale(Content, 1.2f, 0.2f));
    }
    Ref<CanvasGroup> canvasGroup;
};
REGISTER_COMPONENT(ScaleAnimation)

class OnlyScaleAnimation : public UIAnimationBase {
  public:
    Ref<SceneObject> Content;
    Curve curve{{0, 0}, {1, 1}};
    float time = 0;
    bool ImmediatilyShow = false;
    REFLECT(OnlyScaleAnimation, UIAnimationBase, Content, curve, time, ImmediatilyShow)

  private:
    Movement GetOpenAnimation() override {
        SetScale(Content, ImmediatilyShow ? 1 : 0);
        if (ImmediatilyShow) return {};
        return After(OpenPreDelay).Join(Scale(Content, 1, time).Eased(curve));
    }
    Movement GetCloseAnimation() override { return After(ClosePreDelay).Join(Scale(Content, 0, time)); }
};
REGISTER_COMPONENT(OnlyScaleAnimation)

// ---- A mask that sweeps across. The mask is hidden, but its animation still takes time ----

class MaskAnimation : public UIAnimationBase {
  public:
    float maskFade = 0;
    REFLECT(MaskAnimation, UIAnimationBase, maskFade)

  private:
    void Init() override {
        maskImage = object->Child("Mask_Black")->Get<Image>();
        maskImage->object->SetActive(false);
    }
    Movement GetOpenAnimation() override {
        maskImage->color = Black(0);
        return After(OpenPreDelay).Join(Fade(maskImage, 0, 0.2f, 0.2f));
    }
    Movement GetCloseAnimation() override {
        return After(ClosePreDelay).Join(Fade(maskImage, maskFade, 0.2f));
    }
    Ref<Image> maskImage;
};
REGISTER_COMPONENT(MaskAnimation)

// "Main" appears while "Mask" grows to its size along one axis.
class Block : public UIAnimationBase {
  public:
    Block(int along, float seconds) : TotalTime(seconds), axis(along) {}
    float TotalTime;
    REFLECT(Block, UIAnimationBase, TotalTime)

  private:
    void Init() override {
        mainCanvasGroup = object->Child("Main")->GetOrAdd<CanvasGroup>();
        maskImage = object->Child("Mask")->Get<Image>();
        full = RectOf(maskImage->object)->SizeDelta();
        maskImage->object->SetActive(false);
    }
    Vector2 Along(float length) const {
        Vector2 size = full;
        size[axis] = length;
        return size;
    }
    Movement GetOpenAnimation() override {
        const Ref<RectTransform> mask = RectOf(maskImage->object);
        mainCanvasGroup->alpha = 0;
        maskImage->color = White(WhiteMaskAlpha);
        mask->SetSizeDelta(Along(0));
        return After(OpenPreDelay)
            .Append(Size(mask, full, TotalTime))
            .Join(Fade(maskImage, 0, TotalTime / 2, TotalTime / 2))
            .Join(Fade(mainCanvasGroup, 1, TotalTime));
    }
    Movement GetCloseAnimation() override {
        const Ref<RectTransform> mask = RectOf(maskImage->object);
        maskImage->color = White(0);
        mask->SetSizeDelta(full);
        return After(ClosePreDelay)
            .Append(Size(mask, Along(0), TotalTime))
            .Join(Fade(maskImage, WhiteMaskAlpha, TotalTime / 2))
            .Join(Fade(mainCanvasGroup, 0, TotalTime / 2));
    }
    const int axis;
    Vector2 full{0};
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
    Movement Sweep(float pause, float from, float to, float delay) {
        BottomCanvasGroup->alpha = from;
        Sequence made = After(pause);
        if (ImageMask) {
            ImageMask->SetAnchoredX(0);
            const Vector2 end{2 * RootCanvas::Width, ImageMask->AnchoredPosition().y};
            made.Append(TweenAnchoredPosition(ImageMask, end, MoveTotaleTimer).Eased(Ease::Linear));
        }
        return made.Join(Fade(BottomCanvasGroup, to, FadeTotaleTimer, delay));
    }
    Movement GetOpenAnimation() override { return Sweep(OpenPreDelay, 0, 1, FadeDelay); }
    Movement GetCloseAnimation() override { return Sweep(ClosePreDelay, 1, 0, 0); }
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
        Sequence made = After(OpenPreDelay);
        made.Append(Fade(BottomBGImage, 1, 0.4f));
        int shown = 0;
        for (SceneObject* row : Content->Children()) {
            if (!row->ActiveSelf()) continue;
            const Ref<CanvasGroup> group = row->GetOrAdd<CanvasGroup>();
            const Ref<RectTransform> rect = RectOf(row);
            group->alpha = 0;
            rect->SetAnchoredY(-200);
            Sequence rise = After(static_cast<float>(shown++) * 0.07f);
            rise.Append(
                TweenAnchoredPosition(rect, {rect->AnchoredPosition().x, 0}, 0.2f).Eased(Ease::Linear));
            made.Join(rise.Join(Fade(group, 1, 0.2f)));
        }
        return made;
    }
    Movement GetCloseAnimation() override {
        Sequence made = After(ClosePreDelay);
        made.Append(Fade(BottomBGImage, 0, 0.4f));
        for (SceneObject* row : Content->Children())
            if (row->ActiveSelf()) made.Join(Fade(row->GetOrAdd<CanvasGroup>(), 0, 0.4f));
        return made;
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
    void ShowWhole() {
        SetScale(ScaleContent, 1);
        ContentRect->SetSizeDelta(contentSize);
        ContentCanvasGroup->alpha = 1;
    }
    Movement Burst(const Ref<Image>& behind) {
        Sequence made = After(ClosePreDelay);
        made.Append(Scale(ScaleContent, 1.1f, CloseScaleTime1))
            .Join(Fade(ContentCanvasGroup, 0, CloseFadeTime));
        if (behind) made.Join(Fade(behind, 0, CloseFadeTime, 0.1f));
        return made.Append(Scale(ScaleContent, 0.5f, CloseScaleTime2));
    }
};

class PopupAnimation : public Bubble {
  public:
    float POPWhiteMaskAlpha = 0.6f, OpenWidthTime = 0.2f, OpenHeightTime = 0.2f, OpenFadeDelay = 0.2f,
          OpenFadeTime = 0.2f;
    std::optional<Sequence> PlayOpenAnimation() override {
        if (ActiveOpen) return Bubble::PlayOpenAnimation();
        InitOnce();
        ShowWhole();
        return {};
    }
    REFLECT(PopupAnimation, Bubble, POPWhiteMaskAlpha, OpenWidthTime, OpenHeightTime, OpenFadeDelay,
            OpenFadeTime)

  protected:
    Movement GetOpenAnimation() override { return Unfold({}); }
    Movement GetCloseAnimation() override { return Burst(nullptr); }
    Sequence Unfold(Sequence made) {
        ShowWhole();
        ContentRect->SetSizeDelta({0, 10});
        if (MaskImage) MaskImage->color = White(POPWhiteMaskAlpha);
        made.AppendInterval(OpenPreDelay);
        made.Append(Size(ContentRect, {contentSize.x, 10}, OpenWidthTime))
            .Append(Size(ContentRect, contentSize, OpenHeightTime));
        if (MaskImage) made.Join(Fade(MaskImage, 0, OpenFadeTime, OpenFadeDelay));
        return made;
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
        Sequence made;
        if (SCE_Mask) {
            // The background is black at once. The hidden `MaskImage` still fades before the popup unfolds.
            SCE_Mask->color = Black(1);
            if (MaskImage) made.Join(Fade(MaskImage, SEC_MaskAlpha, OpenFadeTime, OpenFadeDelay));
        }
        return Unfold(made);
    }
    Movement GetCloseAnimation() override { return Burst(SCE_Mask); }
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
        ShowWhole();
        if (!BGMaskImage) return {};
        BGMaskImage->color = Black(0);
        Sequence made;
        made.Append(Fade(BGMaskImage, 0.6f, 1)).RealTime(); // like all opening animations
        runingSequenece = made;
        return made;
    }
    Movement GetCloseAnimation() override {
        runingSequenece.Kill();
        return Burst(BGMaskImage);
    }
    Tween runingSequenece;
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
        Sequence made = After(OpenPreDelay);
        made.Append(Size(ContentRect, contentSize, ScaleWidth));
        if (MaskImage) {
            MaskImage->color = White(WhiteMaskAlpha);
            made.Join(Fade(MaskImage, 0, FadeTime, DelayFade));
        }
        currentSequence = made;
        return made;
    }
    Movement GetCloseAnimation() override {
        return After(ClosePreDelay).Append(Size(ContentRect, {0, contentSize.y}, ScaleWidth));
    }
    Tween currentSequence;
};
REGISTER_COMPONENT(WidthAnimation)

} // namespace
} // namespace game
