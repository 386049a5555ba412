// Takes photographs of a weapon, into one picture that all weapons share.
//
//     camera->InitPhotosCamera(weapon->object, nullptr); // it looks from its place at the weapon, once
//     Ref<RawImage> image …->SetTexture(GunPicture::GetRT());
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

namespace GunPicture {
std::shared_ptr<engine::RenderTexture> CreateRT(); // the same until it is released
std::shared_ptr<engine::RenderTexture> GetRT();    // may be none
void ReleaseRT();                                  // who still shows it keeps it
} // namespace GunPicture

class CameraRenderingPhotos : public Component {
  public:
    Ref<engine::Camera> camera;           // off but for the moment
    Vector3 cameraPos{0}, cameraAngle{0}; // by what it photographs
    float width = 0, height = 0;          // nobody reads them: the picture has its own size

    void InitPhotosCamera(Ref<SceneObject> target, Ref<SceneObject> homeParent);
    void RenderingPhotos(Ref<SceneObject> homeParent); // and goes there
    void OnUpdate() override;                          // the key J takes one

    REFLECT(CameraRenderingPhotos, Component, camera, cameraPos, cameraAngle, width, height)

  private:
    int taken_ = 0;
};

} // namespace game
