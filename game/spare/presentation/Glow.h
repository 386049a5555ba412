// What shines, pulses or dissolves by itself, on whatever it is put.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Curve.h"
#include "engine/frame/Tween.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class blingbling : public engine::Component { // a picture of a window pulses in its colour
  public:
    float MaxValue = 0.2f; // by how much it grows paler
    float Speed = 0.5f;    // of that, a second
    Color color;
    float Light() const { return kFaintest + value_; }
    void OnStarted() override { Apply(); }
    void OnLateUpdate() override;

    REFLECT(blingbling, Component, MaxValue, Speed, color)

  private:
    static constexpr float kFaintest = 0.25f;
    void Apply();
    float value_ = 0;
    bool falls_ = false;
};

class WeaponFlash : public engine::Component { // a light runs over a rifle, again and again
  public:
    engine::Curve animationCurve;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(WeaponFlash, Component, animationCurve)

  private:
    void Restart();
    std::vector<std::shared_ptr<Material>> materials_; // of its own, from its first frame on
    std::vector<engine::Tween> list_;
};

class DissolveEff : public engine::Component { // a skin goes, by so much
  public:
    void Dissolve(float endValue, float duration, float delay);
    void OnDestroyed() override { tweener_.Kill(); }

    REFLECT(DissolveEff, Component)

  private:
    engine::Tween tweener_;
};

} // namespace game
