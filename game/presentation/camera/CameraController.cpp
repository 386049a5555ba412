#include "game/presentation/camera/CameraController.h"

namespace game {

REGISTER_COMPONENT(GameCamera)

void CameraController::Play(PostProcessID effect, const EffectArgs& args,
                            const std::vector<Ref<GameCamera>>& cameras) {
    const auto wanted = m_effDic.find(effect);
    if (isPlaying || wanted == m_effDic.end()) return;
    isPlaying = true;
    currentEffect = wanted->second.get();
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
                            const std::vector<std::string>& cameras) {
    std::vector<Ref<GameCamera>> known;
    for (const std::string& name : cameras)
        if (const auto camera = cameraList.find(name); camera != cameraList.end())
            known.push_back(camera->second);
    Play(effect, args, known);
}

void CameraController::Play(PostProcessID effect, const EffectArgs& args, const std::string& camera) {
    Play(effect, args, std::vector{camera});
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
    auto& known = CameraController::Instance().cameraList;
    if (const auto entry = known.find(object->name); entry != known.end() && entry->second == this)
        known.erase(entry);
}

void GameCamera::OnDrawn(Camera& drawn) {
    CameraController& effects = CameraController::Instance();
    if (effects.currentEffect && effects.currentEffect->material) effects.OnRenderImage(picture_.Take(drawn));
}

} // namespace game
