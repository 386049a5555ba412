// Common animations of the UI (see engine/frame/Tween.h). Each begins at the value that it finds when it
// starts.
#pragma once

#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Slider.h"

namespace engine {

Tween TweenAlpha(Ref<CanvasGroup> group, float to, float seconds);
Tween TweenAlpha(Ref<Graphic> graphic, float to, float seconds);
Tween TweenColor(Ref<Graphic> graphic, Color to, float seconds);
Tween TweenFill(Ref<Image> image, float to, float seconds);
Tween TweenAnchoredPosition(Ref<RectTransform> rect, Vector2 to, float seconds);
Tween TweenSize(Ref<RectTransform> rect, Vector2 to, float seconds); // the size delta
Tween TweenValue(Ref<Slider> slider, float to, float seconds);

} // namespace engine
