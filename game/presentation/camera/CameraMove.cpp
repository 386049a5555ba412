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

const CameraMoveConfig::CameraInfo& ViewAt(const CameraMoveConfig& config, int sceneIndex, int viewIndex) {
    return config.sceneInfo.at(static_cast<size_t>(sceneIndex)).cameraInfo.at(static_cast<size_t>(viewIndex));
}
int NextViewIndex(const CameraMoveConfig& config, int sceneIndex, int viewIndex) {
    return (viewIndex + 1) %
           static_cast<int>(config.sceneInfo.at(static_cast<size_t>(sceneIndex)).cameraInfo.size());
}

} // namespace

bool CameraMove::IsSceneLoaded(const std::string& sceneName) const {
    for (const SceneObject* ancestor = object->Parent(); ancestor; ancestor = ancestor->Parent())
        if (ancestor->name == sceneName) return true;
    return std::ranges::any_of(World::Current().Scenes(),
                               [&](const auto& each) { return each->name == sceneName; });
}

void CameraMove::Refresh() {
    if (!config) return;
    for (int sceneIndex = 0; sceneIndex < std::ssize(config->sceneInfo); ++sceneIndex) {
        const auto& scene = config->sceneInfo[static_cast<size_t>(sceneIndex)];
        if (scene.cameraInfo.empty() || !IsSceneLoaded(scene.sceneName)) continue;
        const auto& firstView = scene.cameraInfo.front();
        transform->SetLocalPosition(firstView.positionFrom);
        transform->SetLocalRotation(FromEuler(firstView.rotationFrom));
        if (const Ref<Camera> camera = Get<Camera>()) camera->fieldOfView = firstView.cameraView;
        PlayMove(sceneIndex, 0);
        PlayRotate(sceneIndex, 0);
    }
}

void CameraMove::PlayMove(int sceneIndex, int viewIndex) {
    const auto& currentView = ViewAt(*config, sceneIndex, viewIndex);
    tweener.Kill();
    tweener = TweenLocalPosition(transform, currentView.positionTo, currentView.moveTime)
                  .Eased(kEasing)
                  .OnComplete([this, sceneIndex, nextIndex = NextViewIndex(*config, sceneIndex, viewIndex)] {
                      const auto& nextView = ViewAt(*config, sceneIndex, nextIndex);
                      if (const Ref<Camera> camera = Get<Camera>()) camera->fieldOfView = nextView.cameraView;
                      transform->SetLocalPosition(nextView.positionFrom);
                      PlayMove(sceneIndex, nextIndex);
                  });
}

void CameraMove::PlayRotate(int sceneIndex, int viewIndex) {
    const auto& currentView = ViewAt(*config, sceneIndex, viewIndex);
    tweenerRotate.Kill();
    tweenerRotate =
        TweenLocalRotation(transform, FromEuler(currentView.rotationTo), currentView.moveTime)
            .Eased(kEasing)
            .OnComplete([this, sceneIndex, nextIndex = NextViewIndex(*config, sceneIndex, viewIndex)] {
                transform->SetLocalRotation(FromEuler(ViewAt(*config, sceneIndex, nextIndex).rotationFrom));
                PlayRotate(sceneIndex, nextIndex);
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
