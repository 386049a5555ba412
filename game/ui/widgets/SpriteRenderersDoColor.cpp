#include "game/ui/widgets/SpriteRenderersDoColor.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"

namespace game {

REGISTER_COMPONENT(SpriteRenderersDoColor)

void SpriteRenderersDoColor::Collect() {
    if (!spriteRenderers.empty()) return;
    spriteRenderers = object->AllBelow<Image>(true);
    for (const Ref<Image>& picture : spriteRenderers) picture->color = {1, 1, 1, 0};
}

void SpriteRenderersDoColor::Fade(float alpha) {
    for (const Ref<Image>& picture : spriteRenderers)
        if (picture) TweenColor(picture, {1, 1, 1, alpha}, 0.2f).Delay(0.2f).RealTime();
}

void SpriteRenderersDoColor::Show() {
    Collect();
    Fade(1);
}

void SpriteRenderersDoColor::Hide() {
    Fade(0);
}

} // namespace game
