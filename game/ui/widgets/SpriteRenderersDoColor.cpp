#include "game/ui/widgets/SpriteRenderersDoColor.h"

#include "engine/frame/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/core/Singleton.h"
#include "game/ui/windows/LoadCameraCtrl.h"

namespace game {

REGISTER_COMPONENT(SpriteRenderersDoColor)

void SpriteRenderersDoColor::OnCreated() {
    for (const Ref<Image>& picture : spriteRenderers)
        if (picture) picture->color.a = 0;
}

static Routine ShowWhenCameraExists(Ref<SceneObject> node) {
    co_await Until([=] { return !node || LoadCameraCtrl::Instance().currentCamera; });
    if (node) node->SetActive(true);
}

void SpriteRenderersDoColor::ShowSprite() {
    StartOnRoot(ShowWhenCameraExists(object));
}

void SpriteRenderersDoColor::FadePictures(float alpha) {
    for (const Ref<Image>& picture : spriteRenderers)
        if (picture) {
            Color color = picture->color;
            color.a = alpha;
            TweenColor(picture, color, 0.2f).Delay(0.2f).RealTime();
        }
}

} // namespace game
