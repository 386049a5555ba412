#include "game/presentation/camera/CameraMove.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_DATA(CameraMoveConfig)
REGISTER_COMPONENT(CameraMove)

namespace {

// Each view starts and ends at rest, which hides the cut to the next one.
constexpr Ease kEasing = Ease::InOutSine;

const CameraMoveConfig::CameraInfo& View(const CameraMoveConfig& config, int scene, int view) {
    return config.sceneInfo.at(static_cast<size_t>(scene)).cameraInfo.at(static_cast<size_t>(view));
}
int Next(const CameraMoveConfig& config, int scene, int view) {
    return (view + 1) % static_cast<int>(config.sceneInfo.at(static_cast<size_t>(scene)).cameraInfo.size());
}

} // namespace

bool CameraMove::IsLoaded(const std::string& scene) const {
    for (const SceneObject* above = object->Parent(); above; above = above->Parent())
        if (above->name == scene) return true;
    return std::ranges::any_of(World::Current().Scenes(),
                               [&](const auto& each) { return each->name == scene; });
}

void CameraMove::Refresh() {
    if (!config) return;
    for (int scene = 0; scene < std::ssize(config->sceneInfo); ++scene) {
        const auto& info = config->sceneInfo[static_cast<size_t>(scene)];
        if (info.cameraInfo.empty() || !IsLoaded(info.sceneName)) continue;
        const auto& first = info.cameraInfo.front();
        transform->SetLocalPosition(first.positionFrom);
        transform->SetLocalRotation(FromEuler(first.rotationFrom));
        if (const Ref<Camera> camera = Get<Camera>()) camera->fieldOfView = first.cameraView;
        PlayMove(scene, 0);
        PlayRotate(scene, 0);
    }
}

void CameraMove::PlayMove(int scene, int view) {
    const auto& info = View(*config, scene, view);
    tweener.Kill();
    tweener = TweenLocalPosition(transform, info.positionTo, info.moveTime)
                  .Eased(kEasing)
                  .OnComplete([this, scene, next = Next(*config, scene, view)] {
                      const auto& info = View(*config, scene, next);
                      if (const Ref<Camera> camera = Get<Camera>()) camera->fieldOfView = info.cameraView;
                      transform->SetLocalPosition(info.positionFrom);
                      PlayMove(scene, next);
                  });
}

void CameraMove::PlayRotate(int scene, int view) {
    const auto& info = View(*config, scene, view);
    tweenerRotate.Kill();
    tweenerRotate = TweenLocalRotation(transform, FromEuler(info.rotationTo), info.moveTime)
                        .Eased(kEasing)
                        .OnComplete([this, scene, next = Next(*config, scene, view)] {
                            transform->SetLocalRotation(FromEuler(View(*config, scene, next).rotationFrom));
                            PlayRotate(scene, next);
                        });
}

void CameraMove::OnEnabled() {
    tweener.Play();
    tweenerRotate.Play();
}
void CameraMove::OnDisabled() {
    tweener.Pause();
    tweenerRotate.Pause();
}

} // namespace game
