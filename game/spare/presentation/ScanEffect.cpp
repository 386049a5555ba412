#include "game/spare/presentation/ScanEffect.h"

#include <algorithm>

namespace game {

REGISTER_COMPONENT(ScanEffect)
REGISTER_COMPONENT(ScreenDepthScan)

void DepthEffect::OnCreated() {
    if (!_camera) _camera = Get<Camera>();
}
void DepthEffect::OnEnabled() {
    if (_camera) _camera->onDrawn.Add(this, &DepthEffect::OnDrawn);
}
void DepthEffect::OnDisabled() {
    if (_camera) _camera->onDrawn.Remove(this, &DepthEffect::OnDrawn);
}

void DepthEffect::OnDrawn(Camera& camera) {
    const std::shared_ptr<ImageMaterial> material = Material();
    if (!material) return;
    material->SetTexture("depths", picture_.TakeDepths(camera)); // before `Take`, which resolves the target
    material->SetVector("planes", {camera.nearPlane, camera.farPlane, 0, 0});
    SetShaderValues(*material);
    material->Draw(picture_.Take(camera));
}

// ---- ScanEffect ----

void ScanEffect::OnCreated() {
    DepthEffect::OnCreated();
    Instance = this;
    SetEnabled(false);
}

std::shared_ptr<ImageMaterial> ScanEffect::Material() {
    if (!material_) material_ = ImageMaterial::Load("Assets/HotRes/Shader/ScanEffect");
    return material_;
}

void ScanEffect::PlayEffect() {
    constexpr float kMaxDistance = 600;
    SetEnabled(true);
    scanTween_.Kill();
    lineDistance_ = 0;
    scanTween_ =
        TweenBetween(this, 0.0f, kMaxDistance, time, [this](float distance) { lineDistance_ = distance; })
            .Eased(Ease::Linear)
            .OnComplete([this] { SetEnabled(false); });
}

void ScanEffect::OnDisabled() {
    DepthEffect::OnDisabled();
    scanTween_.Kill();
    lineDistance_ = 0;
}

// ---- ScreenDepthScan ----

std::shared_ptr<ImageMaterial> ScreenDepthScan::Material() {
    if (!postEffectMat) postEffectMat = ImageMaterial::Load("Assets/HotRes/DepthTexture/ScreenDepthScan");
    return postEffectMat;
}

float ScreenDepthScan::ToShaderValue(float scanValue) {
    const float shaderValue = std::min(1 - scanValue, 0.95f);
    return shaderValue < 0.0005f ? 1 : shaderValue;
}

void ScreenDepthScan::SetShaderValues(ImageMaterial& material) {
    material.SetFloat("_ScanValue", ToShaderValue(scanValue));
    material.SetFloat("_ScanLineWidth", scanLineWidth);
    material.SetFloat("_ScanLightStrength", scanLightStrength);
    material.SetColor("_ScanLineColor", scanLineColor);
}

} // namespace game
