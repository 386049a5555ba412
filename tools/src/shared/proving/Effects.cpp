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

void RegisterEffects(CameraController& controller) {
    if (!controller.m_effDic.empty()) return;
    controller.Register(std::make_unique<RadiaBlur>());
    controller.Register(std::make_unique<GoisBulr>());
    controller.Register(std::make_unique<Bloom>());
    controller.Register(std::make_unique<WaterWave>());
}

Routine ApplyEffect(Program&, const Script::Step& step) {
    const Ref<Role> role = Player::player ? Player::player->role : nullptr;
    if (!role) throw ScriptError(step.where + ": there is no hunter");
    const Ref<Camera> camera = role->camera->environCamera->camera;
    if (step.name == "Scan") {
        camera->object->GetOrAdd<ScanEffect>()->PlayEffect();
        co_return;
    }
    if (step.name == "DepthScan") {
        camera->object->GetOrAdd<ScreenDepthScan>();
        co_return;
    }
    CameraController& controller = CameraController::Instance();
    RegisterEffects(controller);
    controller.Stop();
    const std::map<std::string, std::pair<PostProcessID, EffectArgs>> kEffects = {
        {"RadiaBlur", {PostProcessID::RadiaBlur, {1.0f}}},
        {"GoisBulr", {PostProcessID::GoisBulr, {1.0f, 4.0f}}},
        {"Bloom", {PostProcessID::Bloom, {4.0f, 1.2f, Color{0.7f, 0.7f, 0.7f, 1}}}},
        {"WaterWave", {PostProcessID::WaterWave, {}}}};
    const auto effect = kEffects.find(step.name);
    if (effect == kEffects.end()) throw ScriptError(step.where + ": no effect " + step.name);
    controller.Play(effect->second.first, effect->second.second, camera->object->GetOrAdd<GameCamera>());
}

[[maybe_unused]] const bool isEffectStepRegistered = Script::Register("effect", 0, ApplyEffect);

} // namespace

} // namespace proving
