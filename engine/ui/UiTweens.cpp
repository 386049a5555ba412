#include "engine/ui/UiTweens.h"

#include "engine/frame/TweenComponent.h"
#include "engine/scene/SceneObject.h"

namespace engine {

Tween TweenAlpha(Ref<CanvasGroup> group, float to, float seconds) {
    return TweenTo(
        group, [=] { return group->alpha; }, [=](float alpha) { group->alpha = alpha; }, to, seconds);
}

Tween TweenAlpha(Ref<Graphic> graphic, float to, float seconds) {
    return TweenTo(
        graphic, [=] { return graphic->color.a; }, [=](float alpha) { graphic->color.a = alpha; }, to,
        seconds);
}

Tween TweenColor(Ref<Graphic> graphic, Color to, float seconds) {
    return TweenTo(
        graphic, [=] { return graphic->color; }, [=](Color color) { graphic->color = color; }, to, seconds);
}

Tween TweenFill(Ref<Image> image, float to, float seconds) {
    return TweenTo(image, [=] { return image->fill; }, [=](float fill) { image->fill = fill; }, to, seconds);
}

Tween TweenAnchoredPosition(Ref<RectTransform> rect, Vector2 to, float seconds) {
    return TweenTo(
        rect, [=] { return rect->AnchoredPosition(); },
        [=](Vector2 position) { rect->SetAnchoredPosition(position); }, to, seconds);
}

Tween TweenSize(Ref<RectTransform> rect, Vector2 to, float seconds) {
    return TweenTo(
        rect, [=] { return rect->SizeDelta(); }, [=](Vector2 size) { rect->SetSizeDelta(size); }, to,
        seconds);
}

Tween TweenValue(Ref<Slider> slider, float to, float seconds) {
    return TweenTo(
        slider, [=] { return slider->Value(); }, [=](float value) { slider->SetValue(value); }, to, seconds);
}

// ---- Properties for templates ----
namespace {

Vector4 ReadAlpha(SceneObject& object) {
    if (auto group = object.Get<CanvasGroup>()) return Vector4(group->alpha);
    auto graphic = object.Get<Graphic>();
    return Vector4(graphic ? graphic->color.a : 1);
}
// A single graphic fades by its own colour. A node with children needs a group.
void WriteAlpha(SceneObject& object, Vector4 value) {
    auto graphic = object.Get<Graphic>();
    if (!object.Get<CanvasGroup>() && graphic && object.ChildCount() == 0)
        graphic->color.a = value.x;
    else
        object.GetOrAdd<CanvasGroup>()->alpha = value.x;
}

Vector4 ReadAnchoredPosition(SceneObject& object) {
    return Vector4(RectOf(&object)->AnchoredPosition(), 0, 0);
}
void WriteAnchoredPosition(SceneObject& object, Vector4 value) {
    RectOf(&object)->SetAnchoredPosition(Vector2(value));
}

Vector4 ReadColor(SceneObject& object) {
    Color color = object.Get<Graphic>()->color;
    return {color.r, color.g, color.b, color.a};
}
void WriteColor(SceneObject& object, Vector4 value) {
    object.Get<Graphic>()->color = {value.x, value.y, value.z, value.w};
}

Vector4 ReadFill(SceneObject& object) {
    return Vector4(object.Get<Image>()->fill);
}
void WriteFill(SceneObject& object, Vector4 value) {
    object.Get<Image>()->fill = value.x;
}

[[maybe_unused]] const bool arePropertiesRegistered =
    TweenProperty::Register({"alpha", ReadAlpha, WriteAlpha}) &&
    TweenProperty::Register({"anchoredPosition", ReadAnchoredPosition, WriteAnchoredPosition}) &&
    TweenProperty::Register({"color", ReadColor, WriteColor}) &&
    TweenProperty::Register({"fill", ReadFill, WriteFill});

} // namespace

} // namespace engine
