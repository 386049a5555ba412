#include "game/campaign/scenery/BBProp.h"

#include "engine/frame/Time.h"
#include "engine/render/Renderer.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(BBProp)
REGISTER_COMPONENT(BBPropCtrl)

static std::shared_ptr<Material> MaterialOf(const Component& prop) {
    Ref<Renderer> seen = prop.Get<Renderer>();
    return seen ? seen->OwnMaterial() : nullptr;
}

static Tween Glow(Component* prop, const std::shared_ptr<Material>& material, Color to, float seconds) {
    return TweenTo(
        prop, [material] { return material->ColorOf("_EmissionColor"); },
        [material](Color glow) { material->SetColor("_EmissionColor", glow); }, to, seconds);
}

void BBProp::OnEnabled() {
    if (!material_) material_ = MaterialOf(*this);
    if (material_) blinking_ = StartRoutine(this, Blink(this));
}

void BBProp::OnDisabled() {
    blinking_.Stop();
    glow_.Kill();
    if (material_) material_->SetColor("_EmissionColor", {0, 0, 0, 1});
}

Routine BBProp::Blink(Ref<BBProp> self) {
    const double startTime = Time::time;
    while (true) {
        for (Color to : {self->color, self->c}) {
            self->glow_ = Glow(self.Get(), self->material_, to, self->bbInterval);
            co_await self->glow_;
        }
        const double since = Time::time - startTime;
        const bool goesOn = self->StayTime == -1 || (self->StayTime > 0 && since <= self->StayTime);
        if (!goesOn) co_return;
        co_await Seconds(self->Time);
    }
}

void BBPropCtrl::FlashLight(const std::string& seconds) {
    auto material = MaterialOf(*this);
    if (!material) return;
    const float each = seconds.empty() ? bbTime : Util::ToFloat(seconds);
    glow_.Kill();
    glow_ = Sequence();
    glow_.Append(Glow(this, material, {1, 1, 1, 1}, each)).Append(Glow(this, material, c, each)).Target(this);
}

} // namespace game
