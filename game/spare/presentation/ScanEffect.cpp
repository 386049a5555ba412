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

void DepthEffect::OnDrawn(Camera& drawn) {
    const std::shared_ptr<ImageMaterial> material = Material();
    if (!material) return;
    material->SetTexture("depths", picture_.TakeDepths(drawn)); // before `Take`, which resolves the target
    material->SetVector("planes", {drawn.nearPlane, drawn.farPlane, 0, 0});
    SetValues(*material);
    material->Draw(picture_.Take(drawn));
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
    constexpr float kFarthest = 600;
    SetEnabled(true);
    tween_.Kill();
    position_ = 0;
    tween_ = TweenBetween(this, 0.0f, kFarthest, time, [this](float now) { position_ = now; })
                 .Eased(Ease::Linear)
                 .OnComplete([this] { SetEnabled(false); });
}

void ScanEffect::OnDisabled() {
    DepthEffect::OnDisabled();
    tween_.Kill();
    position_ = 0;
}

// ---- ScreenDepthScan ----

std::shared_ptr<ImageMaterial> ScreenDepthScan::Material() {
    if (!postEffectMat) postEffectMat = ImageMaterial::Load("Assets/HotRes/DepthTexture/ScreenDepthScan");
    return postEffectMat;
}

float ScreenDepthScan::ValueOf(float scanValue) {
    const float value = std::min(1 - scanValue, 0.95f);
    return value < 0.0005f ? 1 : value;
}

void ScreenDepthScan::SetValues(ImageMaterial& material) {
    material.SetFloat("_ScanValue", ValueOf(scanValue));
    material.SetFloat("_ScanLineWidth", scanLineWidth);
    material.SetFloat("_ScanLightStrength", scanLightStrength);
    material.SetColor("_ScanLineColor", scanLineColor);
}

} // namespace game
