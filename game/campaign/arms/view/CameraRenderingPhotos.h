// Takes pictures of weapons, into one texture that they all share.
//
//     camera->InitPhotosCamera(weapon->object, nullptr); // takes one picture
//     image->SetTexture(GunPicture::GetRT());            // shows it in a window
#pragma once

#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

namespace GunPicture {
std::shared_ptr<RenderTexture> CreateRT(); // the same one until `ReleaseRT`
std::shared_ptr<RenderTexture> GetRT();    // may be null
void ReleaseRT();                          // images that still show it keep it alive
} // namespace GunPicture

class CameraRenderingPhotos : public Component {
  public:
    Ref<Camera> camera;                   // only enabled while it takes a picture
    Vector3 cameraPos{0}, cameraAngle{0}; // relative to the weapon
    float width = 0, height = 0;          // unused: the texture has a fixed size

    void InitPhotosCamera(Ref<SceneObject> target, Ref<SceneObject> homeParent);
    void RenderingPhotos(Ref<SceneObject> homeParent); // then attaches the camera to `homeParent`
    void OnUpdate() override;                          // the J key takes a picture

    REFLECT(CameraRenderingPhotos, Component, camera, cameraPos, cameraAngle, width, height)

  private:
    int photoCount_ = 0;
};

} // namespace game
