#include "game/presentation/camera/CameraController.h"

namespace game {

REGISTER_COMPONENT(GameCamera)

void CameraController::Play(PostProcessID effect, const EffectArgs& args,
                            const std::vector<Ref<GameCamera>>& cameras) {
    const auto found = m_effDic.find(effect);
    if (isPlaying || found == m_effDic.end()) return;
    isPlaying = true;
    currentEffect = found->second.get();
    for (const Ref<GameCamera>& camera : cameras) {
        if (!camera) continue;
        camera->SetEnabled(true);
        currentEffect->cameraList.push_back(camera);
    }
    currentEffect->Play(args);
}

void CameraController::Play(PostProcessID effect, const EffectArgs& args, const Ref<GameCamera>& camera) {
    Play(effect, args, std::vector{camera});
}

void CameraController::Play(PostProcessID effect, const EffectArgs& args,
                            const std::vector<std::string>& cameraNames) {
    std::vector<Ref<GameCamera>> foundCameras;
    for (const std::string& name : cameraNames)
        if (const auto camera = cameraList.find(name); camera != cameraList.end())
            foundCameras.push_back(camera->second);
    Play(effect, args, foundCameras);
}

void CameraController::Play(PostProcessID effect, const EffectArgs& args, const std::string& cameraName) {
    Play(effect, args, std::vector{cameraName});
}

void CameraController::Stop() {
    if (currentEffect) currentEffect->Stop();
    ClearEffect();
    isPlaying = false;
}

void CameraController::Stop(const PostProcessingBase& effect) {
    if (currentEffect == &effect) Stop();
}

void CameraController::ClearEffect() {
    if (!currentEffect) return;
    for (const Ref<GameCamera>& camera : std::exchange(currentEffect->cameraList, {}))
        if (camera) camera->SetEnabled(false);
    currentEffect = nullptr;
}

void CameraController::OnRenderImage(RenderTexture& source) {
    if (!currentEffect) return;
    currentEffect->OnRenderImage(source);
    if (currentEffect->isComplete()) Stop();
}

void GameCamera::OnCreated() {
    if (!camera) camera = Get<Camera>();
    SetEnabled(false);
    CameraController::Instance().cameraList[object->name] = this;
}

void GameCamera::OnEnabled() {
    if (camera) camera->onDrawn.Add(this, &GameCamera::OnDrawn);
}
void GameCamera::OnDisabled() {
    if (camera) camera->onDrawn.Remove(this, &GameCamera::OnDrawn);
}

void GameCamera::OnDestroyed() {
    auto& cameras = CameraController::Instance().cameraList;
    if (const auto found = cameras.find(object->name); found != cameras.end() && found->second == this)
        cameras.erase(found);
}

void GameCamera::OnDrawn(Camera& drawnCamera) {
    CameraController& controller = CameraController::Instance();
    if (controller.currentEffect && controller.currentEffect->material)
        controller.OnRenderImage(cameraPicture_.Take(drawnCamera));
}

} // namespace game
