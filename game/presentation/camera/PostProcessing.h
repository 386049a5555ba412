// Post-processing effects: they change the whole image of a camera. `CameraController` plays them, one at a
// time. Each loads its shader from "Shader/" + its name. Without the shader, the image stays as it is.
#pragma once

#include <any>
#include <memory>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/frame/Tween.h"
#include "engine/render/ImageMaterial.h"
#include "engine/render/pictures/RenderTexture.h"
#include "game/core/Common.h"

namespace game {

class GameCamera;

REFLECT_ENUM(PostProcessID, RadiaBlur, GoisBulr, Bloom, WaterWave)

using EffectArgs = std::vector<std::any>; // missing values, or those of another type, keep their defaults

class PostProcessingBase {
  public:
    explicit PostProcessingBase(PostProcessID id);
    virtual ~PostProcessingBase();
    PostProcessingBase(const PostProcessingBase&) = delete;

    const PostProcessID name;
    std::shared_ptr<ImageMaterial> material; // null if the shader is missing
    std::vector<Ref<GameCamera>> cameraList; // the cameras on which it plays

    virtual bool isComplete() const { return m_complete; }
    // Applies the effect to `source` in place.
    virtual void OnRenderImage(RenderTexture& source);
    virtual void Play(const EffectArgs& args);
    virtual void Stop();

  protected:
    virtual void SetShaderParameters() {} // called in each frame
    // Changes `value` to `targetValue` in real time, then stops the effect.
    void AnimateValue(float& value, float targetValue, float seconds);

    bool m_complete = true; // the effect isn't playing
    Tween valueTween_;
};

class RadiaBlur : public PostProcessingBase {
  public:
    RadiaBlur() : PostProcessingBase(PostProcessID::RadiaBlur) {}
    float blurFactor = 1;
    Vector2 blurCenter{0.5f, 0.5f};
    void Play(const EffectArgs& args) override; // blur factor, centre

  protected:
    void SetShaderParameters() override;
};

class GoisBulr : public PostProcessingBase {
  public:
    GoisBulr() : PostProcessingBase(PostProcessID::GoisBulr) {}
    float value = 0;
    void Play(const EffectArgs& args) override; // final value, seconds, mask texture
    void Stop() override;

  protected:
    void SetShaderParameters() override;
};

class Bloom : public PostProcessingBase {
  public:
    Bloom() : PostProcessingBase(PostProcessID::Bloom) {}
    int downSample = 1, samplerScale = 1;
    Color colorThreshold{0.5f, 0.5f, 0.5f, 1}, bloomColor{1, 1, 1, 1};
    float bloomFactor = 0.5f;
    // Seconds, factor, threshold, colour, downSample, samplerScale.
    void Play(const EffectArgs& args) override;
    void OnRenderImage(RenderTexture& source) override;

  private:
    std::shared_ptr<RenderTexture> blurBuffer_, bloomBuffer_;
};

class WaterWave : public PostProcessingBase {
  public:
    WaterWave() : PostProcessingBase(PostProcessID::WaterWave) {}
    float distanceFactor = 2, timeFactor = 1, totalFactor = 2.5f, waveWidth = 0.2f, waveDistance = 0;
    Vector4 startPos{0.5f, 0.5f, 0, 0};

  protected:
    void SetShaderParameters() override;
};

} // namespace game
