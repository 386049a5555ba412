#include "game/presentation/camera/PostProcessing.h"

#include "game/core/FormatText.h"
#include "game/presentation/camera/CameraController.h"

namespace game {

namespace {

template <class T>
void ReadArgument(const EffectArgs& args, size_t index, T& value) {
    if (index < args.size())
        if (const T* argument = std::any_cast<T>(&args[index])) value = *argument;
}

} // namespace

PostProcessingBase::PostProcessingBase(PostProcessID id)
    : name(id), material(ImageMaterial::Load(FormatText("Assets/HotRes/Shader/{0}", id))) {}

PostProcessingBase::~PostProcessingBase() {
    valueTween_.Kill();
}

void PostProcessingBase::OnRenderImage(RenderTexture& source) {
    if (!material) return;
    SetShaderParameters();
    material->Draw(source);
}

void PostProcessingBase::Play(const EffectArgs&) {
    m_complete = false;
}

void PostProcessingBase::Stop() {
    valueTween_.Kill();
    m_complete = true;
}

void PostProcessingBase::AnimateValue(float& value, float targetValue, float seconds) {
    valueTween_.Kill();
    valueTween_ =
        TweenBetween(nullptr, value, targetValue, seconds, [&value](float newValue) { value = newValue; })
            .RealTime()
            .OnComplete([this] { CameraController::Instance().Stop(*this); });
}

// ---- Radial blur ----

void RadiaBlur::Play(const EffectArgs& args) {
    ReadArgument(args, 0, blurFactor);
    ReadArgument(args, 1, blurCenter);
    PostProcessingBase::Play(args);
}
void RadiaBlur::SetShaderParameters() {
    material->SetFloat("_BlurFactor", blurFactor);
    material->SetVector("_BlurCenter", {blurCenter.x, blurCenter.y, 0, 0});
}

// ---- Gaussian blur, limited by a mask ----

void GoisBulr::Play(const EffectArgs& args) {
    float targetValue = value, seconds = 0;
    ReadArgument(args, 0, targetValue);
    ReadArgument(args, 1, seconds);
    std::shared_ptr<Texture> mask;
    ReadArgument(args, 2, mask);
    if (material) material->SetTexture("_MaskTexure", mask ? mask : Texture::White());
    PostProcessingBase::Play(args);
    AnimateValue(value, targetValue, seconds);
}
void GoisBulr::Stop() {
    PostProcessingBase::Stop();
    value = 0;
}
void GoisBulr::SetShaderParameters() {
    material->SetFloat("_Sentive", value);
}

// ---- Bloom ----

void Bloom::Play(const EffectArgs& args) {
    constexpr float kFinalFactor = 0.5f;
    float seconds = 0.3f;
    ReadArgument(args, 0, seconds);
    ReadArgument(args, 1, bloomFactor);
    ReadArgument(args, 2, colorThreshold);
    ReadArgument(args, 3, bloomColor);
    ReadArgument(args, 4, downSample);
    ReadArgument(args, 5, samplerScale);
    PostProcessingBase::Play(args);
    AnimateValue(bloomFactor, kFinalFactor, seconds);
}

void Bloom::OnRenderImage(RenderTexture& source) {
    if (!material) return;
    const int width = source.Width() >> downSample, height = source.Height() >> downSample;
    for (auto* buffer : {&blurBuffer_, &bloomBuffer_}) {
        if (!*buffer) *buffer = std::make_shared<RenderTexture>(width, height);
        (*buffer)->Resize(width, height);
    }
    material->SetColor("_colorThreshold", colorThreshold);
    material->DrawInto(*bloomBuffer_, source, 0); // keeps only the bright parts, at a lower resolution
    const auto blurStep = static_cast<float>(samplerScale);
    material->SetVector("_offsets", {0, blurStep, 0, 0});
    material->DrawInto(*blurBuffer_, *bloomBuffer_, 1);
    material->SetVector("_offsets", {blurStep, 0, 0, 0});
    material->DrawInto(*bloomBuffer_, *blurBuffer_, 1);
    material->SetTexture("_BlurTex", bloomBuffer_);
    material->SetColor("_bloomColor", bloomColor);
    material->SetFloat("_bloomFactor", bloomFactor);
    material->Draw(source, 2);
}

// ---- Ripples in the picture ----

void WaterWave::SetShaderParameters() {
    material->SetFloat("_distanceFactor", distanceFactor);
    material->SetFloat("_timeFactor", timeFactor);
    material->SetFloat("_totalFactor", totalFactor);
    material->SetFloat("_waveWidth", waveWidth);
    material->SetFloat("_curWaveDis", waveDistance);
    material->SetVector("_startPos", startPos);
}

} // namespace game
