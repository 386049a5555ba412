// Components that make their object pulse, flash or dissolve.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Curve.h"
#include "engine/frame/Tween.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class blingbling : public Component { // makes an image pulse
  public:
    float MaxValue = 0.2f; // share of its brightness that the image loses, 0 to 1
    float Speed = 0.5f;    // change of that share per second
    Color color;
    float Light() const { return kMinLight + brightness_; }
    void OnStarted() override { ApplyBrightness(); }
    void OnLateUpdate() override;

    REFLECT(blingbling, Component, MaxValue, Speed, color)

  private:
    static constexpr float kMinLight = 0.25f;
    void ApplyBrightness();
    float brightness_ = 0; // from 0 to `MaxValue`
    bool isFading_ = false;
};

class WeaponFlash : public Component { // makes a rifle light up in a loop
  public:
    Curve animationCurve;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(WeaponFlash, Component, animationCurve)

  private:
    void RestartFlashes();
    std::vector<std::shared_ptr<Material>> materials_; // copies for this object; empty until `OnStarted`
    std::vector<Tween> flashes_;
};

class DissolveEff : public Component { // dissolves a skinned mesh
  public:
    void Dissolve(float endValue, float duration, float delay);
    void OnDestroyed() override { dissolveTween_.Kill(); }

    REFLECT(DissolveEff, Component)

  private:
    Tween dissolveTween_;
};

} // namespace game
