#include "game/presentation/camera/PostProcessing.h"

#include "game/core/FormatText.h"
#include "game/presentation/camera/CameraController.h"

namespace game {

namespace {

template <class T>
void Take(const EffectArgs& args, size_t index, T& value) {
    if (index < args.size())
        if (const T* given = std::any_cast<T>(&args[index])) value = *given;
}

} // namespace

PostProcessingBase::PostProcessingBase(PostProcessID id)
    : name(id), material(ImageMaterial::Load(FormatText("Assets/HotRes/Shader/{0}", id))) {}

PostProcessingBase::~PostProcessingBase() {
    moving_.Kill();
}

void PostProcessingBase::OnRenderImage(RenderTexture& source) {
    if (!material) return;
    SetValues();
    material->Draw(source);
}

void PostProcessingBase::Play(const EffectArgs&) {
    m_complete = false;
}

void PostProcessingBase::Stop() {
    moving_.Kill();
    m_complete = true;
}

void PostProcessingBase::Move(float& value, float to, float seconds) {
    moving_.Kill();
    moving_ = TweenBetween(nullptr, value, to, seconds, [&value](float now) { value = now; })
                  .RealTime()
                  .OnComplete([this] { CameraController::Instance().Stop(*this); });
}

// ---- Radial blur ----

void RadiaBlur::Play(const EffectArgs& args) {
    Take(args, 0, blurFactor);
    Take(args, 1, blurCenter);
    PostProcessingBase::Play(args);
}
void RadiaBlur::SetValues() {
    material->SetFloat("_BlurFactor", blurFactor);
    material->SetVector("_BlurCenter", {blurCenter.x, blurCenter.y, 0, 0});
}

// ---- Gaussian blur, limited by a mask ----

void GoisBulr::Play(const EffectArgs& args) {
    float to = value, seconds = 0;
    Take(args, 0, to);
    Take(args, 1, seconds);
    std::shared_ptr<Texture> mask;
    Take(args, 2, mask);
    if (material) material->SetTexture("_MaskTexure", mask ? mask : Texture::White());
    PostProcessingBase::Play(args);
    Move(value, to, seconds);
}
void GoisBulr::Stop() {
    PostProcessingBase::Stop();
    value = 0;
}
void GoisBulr::SetValues() {
    material->SetFloat("_Sentive", value);
}

// ---- Bloom ----

void Bloom::Play(const EffectArgs& args) {
    constexpr float kRest = 0.5f;
    float seconds = 0.3f;
    Take(args, 0, seconds);
    Take(args, 1, bloomFactor);
    Take(args, 2, colorThreshold);
    Take(args, 3, bloomColor);
    Take(args, 4, downSample);
    Take(args, 5, samplerScale);
    PostProcessingBase::Play(args);
    Move(bloomFactor, kRest, seconds);
}

void Bloom::OnRenderImage(RenderTexture& source) {
    if (!material) return;
    const int width = source.Width() >> downSample, height = source.Height() >> downSample;
    for (auto* image : {&one_, &two_}) {
        if (!*image) *image = std::make_shared<RenderTexture>(width, height);
        (*image)->Resize(width, height);
    }
    material->SetColor("_colorThreshold", colorThreshold);
    material->DrawInto(*two_, source, 0); // keeps only the bright parts, at a lower resolution
    const auto step = static_cast<float>(samplerScale);
    material->SetVector("_offsets", {0, step, 0, 0});
    material->DrawInto(*one_, *two_, 1);
    material->SetVector("_offsets", {step, 0, 0, 0});
    material->DrawInto(*two_, *one_, 1);
    material->SetTexture("_BlurTex", two_);
    material->SetColor("_bloomColor", bloomColor);
    material->SetFloat("_bloomFactor", bloomFactor);
    material->Draw(source, 2);
}

// ---- Ripples in the picture ----

void WaterWave::SetValues() {
    material->SetFloat("_distanceFactor", distanceFactor);
    material->SetFloat("_timeFactor", timeFactor);
    material->SetFloat("_totalFactor", totalFactor);
    material->SetFloat("_waveWidth", waveWidth);
    material->SetFloat("_curWaveDis", waveDistance);
    material->SetVector("_startPos", startPos);
}

} // namespace game
