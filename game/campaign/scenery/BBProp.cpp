#include "game/campaign/scenery/BBProp.h"

#include "engine/frame/Time.h"
#include "engine/render/Renderer.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(BBProp)
REGISTER_COMPONENT(BBPropCtrl)

static std::shared_ptr<Material> MaterialOf(const Component& prop) {
    Ref<Renderer> renderer = prop.Get<Renderer>();
    return renderer ? renderer->OwnMaterial() : nullptr;
}

static Tween TweenGlow(Component* prop, const std::shared_ptr<Material>& material, Color targetColor,
                       float seconds) {
    return TweenTo(
        prop, [material] { return material->ColorOf("_EmissionColor"); },
        [material](Color glowColor) { material->SetColor("_EmissionColor", glowColor); }, targetColor,
        seconds);
}

void BBProp::OnEnabled() {
    if (!material_) material_ = MaterialOf(*this);
    if (material_) blinkRoutine_ = StartRoutine(this, Blink(this));
}

void BBProp::OnDisabled() {
    blinkRoutine_.Stop();
    glowTween_.Kill();
    if (material_) material_->SetColor("_EmissionColor", {0, 0, 0, 1});
}

Routine BBProp::Blink(Ref<BBProp> self) {
    const double blinkStartTime = Time::time;
    while (true) {
        for (Color targetColor : {self->color, self->c}) {
            self->glowTween_ = TweenGlow(self.Get(), self->material_, targetColor, self->bbInterval);
            co_await self->glowTween_;
        }
        const double elapsedSeconds = Time::time - blinkStartTime;
        const bool mustBlinkAgain =
            self->StayTime == -1 || (self->StayTime > 0 && elapsedSeconds <= self->StayTime);
        if (!mustBlinkAgain) co_return;
        co_await Seconds(self->Time);
    }
}

void BBPropCtrl::FlashLight(const std::string& seconds) {
    auto material = MaterialOf(*this);
    if (!material) return;
    const float fadeSeconds = seconds.empty() ? bbTime : Util::ToFloat(seconds);
    flashSequence_.Kill();
    flashSequence_ = Sequence();
    flashSequence_.Append(TweenGlow(this, material, {1, 1, 1, 1}, fadeSeconds))
        .Append(TweenGlow(this, material, c, fadeSeconds))
        .Target(this);
}

} // namespace game
