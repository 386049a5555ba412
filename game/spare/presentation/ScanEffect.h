// Draws a line across the land at a certain distance from the camera. `ScanEffect` moves the line outwards
// once; `ScreenDepthScan` draws it at `scanValue`. If its shader is missing, the picture stays unchanged.
#pragma once

#include <memory>

#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageMaterial.h"
#include "engine/render/pictures/CameraPicture.h"
#include "game/core/Common.h"

namespace game {

// Base class: reads the depths of a camera's picture.
class DepthEffect : public Component {
  public:
    MaybeRef<Camera> _camera; // null = the one on the same object

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(DepthEffect, Component, _camera)

  protected:
    virtual std::shared_ptr<ImageMaterial> Material() = 0;
    virtual void SetShaderValues(ImageMaterial& material) = 0;

  private:
    void OnDrawn(Camera& camera);
    CameraPicture picture_;
};

class ScanEffect : public DepthEffect {
  public:
    float time = 12; // how long the line moves, in seconds
    static inline Ref<ScanEffect> Instance;

    void PlayEffect();

    void OnCreated() override;
    void OnDisabled() override;

    REFLECT(ScanEffect, DepthEffect, time)

  protected:
    std::shared_ptr<ImageMaterial> Material() override;
    void SetShaderValues(ImageMaterial& material) override { material.SetFloat("_Pos", lineDistance_); }

  private:
    std::shared_ptr<ImageMaterial> material_;
    Tween scanTween_;
    float lineDistance_ = 0; // metres
};

class ScreenDepthScan : public DepthEffect {
  public:
    float scanValue = 0.85f, scanLineWidth = 0.02f, scanLightStrength = 10; // `scanValue`: 1 = near, 0 = far
    Color scanLineColor{1, 1, 1, 1};
    std::shared_ptr<ImageMaterial> postEffectMat;

    static float ToShaderValue(float scanValue);

    REFLECT(ScreenDepthScan, DepthEffect, scanValue, scanLineWidth, scanLightStrength, scanLineColor)

  protected:
    std::shared_ptr<ImageMaterial> Material() override;
    void SetShaderValues(ImageMaterial& material) override;
};

} // namespace game
