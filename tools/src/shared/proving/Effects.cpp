// The script step `effect`, which applies an image effect to the hunter's camera: "effect Bloom", "effect
// Scan".
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/presentation/camera/CameraController.h"
#include "game/spare/presentation/ScanEffect.h"
#include "tools/src/shared/proving/Steps.h"

using namespace game;

namespace proving {

namespace {

void RegisterEffects(CameraController& effects) {
    if (!effects.m_effDic.empty()) return;
    effects.Register(std::make_unique<RadiaBlur>());
    effects.Register(std::make_unique<GoisBulr>());
    effects.Register(std::make_unique<Bloom>());
    effects.Register(std::make_unique<WaterWave>());
}

Routine Effect(Program&, const Script::Step& step) {
    const Ref<Role> role = Player::player ? Player::player->role : nullptr;
    if (!role) throw ScriptError(step.where + ": there is no hunter");
    const Ref<Camera> eye = role->camera->environCamera->camera;
    if (step.name == "Scan") {
        eye->object->GetOrAdd<ScanEffect>()->PlayEffect();
        co_return;
    }
    if (step.name == "DepthScan") {
        eye->object->GetOrAdd<ScreenDepthScan>();
        co_return;
    }
    CameraController& effects = CameraController::Instance();
    RegisterEffects(effects);
    effects.Stop();
    const std::map<std::string, std::pair<PostProcessID, EffectArgs>> kKnown = {
        {"RadiaBlur", {PostProcessID::RadiaBlur, {1.0f}}},
        {"GoisBulr", {PostProcessID::GoisBulr, {1.0f, 4.0f}}},
        {"Bloom", {PostProcessID::Bloom, {4.0f, 1.2f, Color{0.7f, 0.7f, 0.7f, 1}}}},
        {"WaterWave", {PostProcessID::WaterWave, {}}}};
    const auto wanted = kKnown.find(step.name);
    if (wanted == kKnown.end()) throw ScriptError(step.where + ": no effect " + step.name);
    effects.Play(wanted->second.first, wanted->second.second, eye->object->GetOrAdd<GameCamera>());
}

[[maybe_unused]] const bool knowsEffects = Script::Register("effect", 0, Effect);

} // namespace

} // namespace proving
