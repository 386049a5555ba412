#include "game/spare/presentation/Glow.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "game/core/GameCurve.h"

namespace game {

REGISTER_COMPONENT(blingbling)
REGISTER_COMPONENT(WeaponFlash)
REGISTER_COMPONENT(DissolveEff)

// ---- Pulsing ----

void blingbling::OnLateUpdate() {
    brightness_ += (isFading_ ? -Speed : Speed) * Time::dt;
    if (brightness_ >= MaxValue) isFading_ = true;
    if (brightness_ <= 0) isFading_ = false;
    brightness_ = std::clamp(brightness_, 0.0f, MaxValue);
    ApplyBrightness();
}

// The image has its full colour when `brightness_` is `MaxValue`, and is darkest when it is 0.
void blingbling::ApplyBrightness() {
    Ref<Image> image = Get<Image>();
    if (!image) return;
    const float colorScale = 1 - (MaxValue - brightness_);
    image->color = {color.r * colorScale, color.g * colorScale, color.b * colorScale, color.a};
}

// ---- Flashing ----

void WeaponFlash::OnStarted() {
    if (Ref<Renderer> renderer = Get<Renderer>()) materials_ = renderer->OwnMaterials();
    RestartFlashes();
}
void WeaponFlash::OnEnabled() {
    if (!materials_.empty()) RestartFlashes();
}
void WeaponFlash::OnDisabled() {
    for (Tween& flash : std::exchange(flashes_, {})) flash.Kill();
}

void WeaponFlash::RestartFlashes() {
    constexpr float kFlashSeconds = 5;
    OnDisabled();
    for (const std::shared_ptr<Material>& material : materials_) {
        auto setEmission = [material](float emission) {
            material->SetColor("_EmissionColor", {emission, emission, emission, 1});
        };
        setEmission(0);
        flashes_.push_back(TweenBetween(this, 0.0f, 1, kFlashSeconds, setEmission));
        if (!animationCurve.Empty()) flashes_.back().Eased(animationCurve);
        flashes_.back().Loops(-1);
    }
}

// ---- Dissolving ----

void DissolveEff::Dissolve(float endValue, float duration, float delay) {
    Ref<SkinnedMeshRenderer> renderer = Get<SkinnedMeshRenderer>();
    auto material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    dissolveTween_.Kill();
    auto setDissolvedAmount = [material](float amount) { material->SetFloat("_alpha_amount", amount); };
    setDissolvedAmount(0);
    dissolveTween_ = TweenBetween(this, 0.0f, endValue, duration, setDissolvedAmount);
    dissolveTween_.Delay(delay).RealTime();
    if (Ref<GameCurve> curves = FindFirst<GameCurve>()) dissolveTween_.Eased(curves->dissolveCurve);
}

} // namespace game
