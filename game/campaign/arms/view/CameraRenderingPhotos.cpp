#include "game/campaign/arms/view/CameraRenderingPhotos.h"

#include "engine/frame/Timers.h"
#include "engine/input/Input.h"
#include "game/core/Singleton.h"

namespace game {

REGISTER_COMPONENT(CameraRenderingPhotos)

namespace GunPicture {

namespace {
struct SharedPicture {
    std::shared_ptr<RenderTexture> picture;
};
std::shared_ptr<RenderTexture>& SharedTexture() {
    return Runtime::Current().Part<SharedPicture>().picture;
}
} // namespace

std::shared_ptr<RenderTexture> CreateRT() {
    constexpr int kWidth = 560, kHeight = 960;
    if (!SharedTexture()) SharedTexture() = std::make_shared<RenderTexture>(kWidth, kHeight);
    return SharedTexture();
}
std::shared_ptr<RenderTexture> GetRT() {
    return SharedTexture();
}
void ReleaseRT() {
    SharedTexture() = nullptr;
}

} // namespace GunPicture

void CameraRenderingPhotos::OnUpdate() {
    if (Input::KeyDown("j")) RenderingPhotos(nullptr);
}

void CameraRenderingPhotos::InitPhotosCamera(Ref<SceneObject> target, Ref<SceneObject> homeParent) {
    object->SetParent(target);
    transform->SetLocalPosition(cameraPos);
    transform->SetLocalEulerAngles(cameraAngle);
    object->name = "PhotosCamera";
    RenderingPhotos(homeParent);
}

void CameraRenderingPhotos::RenderingPhotos(Ref<SceneObject> homeParent) {
    constexpr int kEnabledFrames = 5;
    camera->SetEnabled(true);
    camera->target = GunPicture::CreateRT();
    camera->Render();
    AfterFrames(kEnabledFrames, [self = Ref<CameraRenderingPhotos>(this), photoNumber = ++photoCount_] {
        // Otherwise a later picture is being taken.
        if (self && self->photoCount_ == photoNumber) self->camera->SetEnabled(false);
    });
    object->SetParent(homeParent);
}

} // namespace game
