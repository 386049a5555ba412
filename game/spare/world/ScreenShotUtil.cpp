#include "game/spare/world/ScreenShotUtil.h"

#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/services/Screen.h"
#include "game/core/GamePlay.h"
#include "game/core/Singleton.h"

namespace game {

static Routine PhotographAnimal(Ref<Transform> animal, Ref<SceneObject> displayObject) {
    co_await NextFrame();
    if (!animal || !displayObject) co_return;
    auto camera = Create("tempCamera")->Add<Camera>();
    camera->SetEnabled(false);
    camera->fieldOfView = 57;
    camera->transform->SetPosition(animal->Position() + Vector3(0, 1.3f, 3));
    camera->transform->SetEulerAngles({0, 180, 0});
    auto picture = ScreenShotUtil::CaptureCamera(*camera, static_cast<int>(Screen::Width()),
                                                 static_cast<int>(Screen::Height()));
    if (auto renderer = displayObject->Get<Renderer>())
        renderer->OwnMaterial()->SetTexture("_MainTex", picture);
    Destroy(camera->object);
}

void ScreenShotUtil::BeginSS(Ref<Transform> animal, Ref<SceneObject> displayObject) {
    StartOnRoot(PhotographAnimal(animal, displayObject));
}

std::shared_ptr<RenderTexture> ScreenShotUtil::CaptureCamera(Camera& camera, int width, int height) {
    auto picture = std::make_shared<RenderTexture>(width, height);
    const auto previousTarget = std::exchange(camera.target, picture);
    camera.Render();
    camera.target = previousTarget;
    return picture;
}

} // namespace game
