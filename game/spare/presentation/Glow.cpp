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
    value_ += (falls_ ? -Speed : Speed) * Time::dt;
    if (value_ >= MaxValue) falls_ = true;
    if (value_ <= 0) falls_ = false;
    value_ = std::clamp(value_, 0.0f, MaxValue);
    Apply();
}

// The image has its full colour when `value_` is `MaxValue`, and is darkest when it is 0.
void blingbling::Apply() {
    Ref<Image> image = Get<Image>();
    if (!image) return;
    const float share = 1 - (MaxValue - value_);
    image->color = {color.r * share, color.g * share, color.b * share, color.a};
}

// ---- Flashing ----

void WeaponFlash::OnStarted() {
    if (Ref<Renderer> skin = Get<Renderer>()) materials_ = skin->OwnMaterials();
    Restart();
}
void WeaponFlash::OnEnabled() {
    if (!materials_.empty()) Restart();
}
void WeaponFlash::OnDisabled() {
    for (Tween& flash : std::exchange(list_, {})) flash.Kill();
}

void WeaponFlash::Restart() {
    constexpr float kSeconds = 5;
    OnDisabled();
    for (const std::shared_ptr<Material>& material : materials_) {
        auto shine = [material](float power) {
            material->SetColor("_EmissionColor", {power, power, power, 1});
        };
        shine(0);
        list_.push_back(TweenBetween(this, 0.0f, 1, kSeconds, shine));
        if (!animationCurve.Empty()) list_.back().Eased(animationCurve);
        list_.back().Loops(-1);
    }
}

// ---- Dissolving ----

void DissolveEff::Dissolve(float endValue, float duration, float delay) {
    Ref<SkinnedMeshRenderer> skin = Get<SkinnedMeshRenderer>();
    auto material = skin ? skin->OwnMaterial() : nullptr;
    if (!material) return;
    tweener_.Kill();
    auto show = [material](float part) { material->SetFloat("_alpha_amount", part); };
    show(0);
    tweener_ = TweenBetween(this, 0.0f, endValue, duration, show);
    tweener_.Delay(delay).RealTime();
    if (Ref<GameCurve> curves = FindFirst<GameCurve>()) tweener_.Eased(curves->dissolveCurve);
}

} // namespace game
