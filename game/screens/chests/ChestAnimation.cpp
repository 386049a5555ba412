#include "game/screens/chests/ChestAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/Environment.h"
#include "engine/services/Screen.h"

namespace game {

REGISTER_COMPONENT(ChestAnimation)

namespace {

constexpr float kFieldOfView = 25;      // vertical field of view in degrees, on screens of 2:1 or wider
constexpr float kCameraDistance = 2.9f; // metres from the camera to the chest
constexpr float kSideStep = 0.68f;      // metres that the camera moves sideways
constexpr int kMaxPictureHeight = 1080; // height of the picture; more detail isn't visible on flat faces

Color WithAlpha(Color colour, float alpha) {
    colour.a = alpha;
    return colour;
}

} // namespace

void ChestAnimation::OnCreated() {
    if (Shadow) Shadow->OwnMaterial()->SetTint({0, 0, 0, 0.35f});
    sceneEnvironment_ = chestCamera->environment;
    chestCamera->environment = litEnvironment_ = std::make_shared<Environment>(*sceneEnvironment_);
    cameraRestAngles_ = chestCamera->transform->LocalEulerAngles();
}

void ChestAnimation::OnDisabled() {
    if (picture_) picture_->Release(); // frees a large texture
}

std::shared_ptr<RenderTexture> ChestAnimation::Picture() {
    const Vector2 screenSize(Screen::Width(), Screen::Height());
    const Vector2 pictureSize = screenSize * std::min(1.0f, kMaxPictureHeight / screenSize.y);
    const int width = static_cast<int>(pictureSize.x), height = static_cast<int>(pictureSize.y);
    if (!picture_) picture_ = std::make_shared<RenderTexture>(width, height, 4);
    if (picture_->Width() != width || picture_->Height() != height) picture_->Resize(width, height);
    // Narrower screens keep the horizontal field of view, so that the chest isn't cut off.
    const float heightFactor = std::max(1.0f, 2 * screenSize.y / screenSize.x);
    chestCamera->fieldOfView =
        glm::degrees(2 * std::atan(std::tan(glm::radians(kFieldOfView) / 2) * heightFactor));
    chestCamera->target = picture_;
    chestCamera->SetEnabled(true);
    return picture_;
}

void ChestAnimation::Arrive(int grade) {
    const Color colour = colours.at(static_cast<size_t>(std::clamp(grade, 1, 6) - 1));
    for (const Ref<Renderer>& renderer : animator->object->AllBelow<Renderer>())
        for (size_t i = 0; i < renderer->SharedMaterials().size(); ++i)
            if (renderer->SharedMaterial(i)->name == "tint") renderer->OwnMaterial(i)->SetTint(colour);
    SetEffect(0);
    Tweens::Kill(chestCamera->transform);
    chestCamera->transform->SetLocalPosition(
        {0, chestCamera->transform->LocalPosition().y, -kCameraDistance});
    animator->Play("DaiJi");
    playableDirector->Stop();
    playableDirector->Play();
    playableDirector->Evaluate(); // otherwise the chest shows at its last position for one frame
}

void ChestAnimation::PlayAnim(const std::string& name) {
    if (name == "ZaiCiDakai")
        animator->Trigger("zaici");
    else
        animator->Play(name);
}

Ref<SceneObject> ChestAnimation::SetLightColour(int grade) {
    Ref<SceneObject> light = Rays[0]->object->Parent();
    lightGrowth_.Kill();
    lightFade_.Kill();
    light->SetActive(grade > 0);
    if (grade > 0) lightColour_ = lights.at(static_cast<size_t>(std::min(grade, 6) - 1));
    if (grade <= 0) SetLightStrength(0);
    return light;
}

void ChestAnimation::Rattle(int grade) {
    constexpr float kShakeStart = 0.43f; // position in the idle animation, 0 to 1
    animator->Play("DaiJi", kShakeStart, 0.12f);
    Ref<SceneObject> light = SetLightColour(grade);
    light->transform->SetLocalScale({0.6f, 0.05f, 1});
    lightGrowth_ = TweenScale(light->transform, {0.9f, 0.3f, 1}, kRattleSeconds).Eased(Ease::InQuad);
    lightFade_ = TweenBetween(this, 0.0f, 0.5f, kRattleSeconds,
                              [this](float newStrength) { SetLightStrength(newStrength); });
    TweenLocalAxis(chestCamera->transform, 2, -kCameraDistance + 0.4f, kRattleSeconds).Eased(Ease::InOutSine);
}

void ChestAnimation::SetEffect(int grade) {
    Ref<SceneObject> light = SetLightColour(grade);
    if (grade <= 0) return;
    const float strength = 0.12f + 0.08f * static_cast<float>(grade); // rarer rewards shine brighter
    lightFade_ = TweenBetween(this, 2 * strength, strength, 0.4f,
                              [this](float newStrength) { SetLightStrength(newStrength); });
    SetLightStrength(2 * strength);
    light->transform->SetLocalScale({0.5f, 0.02f, 1});
    lightGrowth_ = TweenScale(light->transform, 1, 0.3f).Eased(Ease::OutCubic);
    Sparks->color = WithAlpha(lightColour_, 1);
    Sparks->colorB = colours.back(); // gold, as every chest contains some
    Sparks->Emit(10 + 12 * grade);
    Coins->Emit(6 + 4 * grade);
    Shake(0.15f * static_cast<float>(grade));
    // The camera jolts towards the chest.
    const float nearDistance = kCameraDistance - 0.05f * static_cast<float>(grade);
    TweenLocalAxis(chestCamera->transform, 2, -nearDistance, 0.08f).OnComplete([this] {
        TweenLocalAxis(chestCamera->transform, 2, -kCameraDistance, 0.4f).Eased(Ease::InOutSine);
    });
}

void ChestAnimation::DimLight() {
    lightFade_ = TweenBetween(this, lightStrength_, 0.1f, 0.5f,
                              [this](float newStrength) { SetLightStrength(newStrength); });
}

void ChestAnimation::SetLightStrength(float strength) {
    lightStrength_ = strength;
    Rays[0]->OwnMaterial()->SetTint(WithAlpha(lightColour_, strength));
    const Color paleColour = Lerp(lightColour_, {1, 1, 1, 1}, 0.5f);
    Rays[1]->OwnMaterial()->SetTint(WithAlpha(paleColour, strength * 0.7f));
    const float poolFactors[] = {0.35f, 0.45f, 1};
    for (size_t i = 0; i < Pools.size(); ++i)
        Pools[i]->OwnMaterial()->SetTint(
            WithAlpha(i < 2 ? lightColour_ : paleColour, strength * poolFactors[i]));
    litEnvironment_->sky = Lerp(sceneEnvironment_->sky, lightColour_, strength);
    litEnvironment_->earth = Lerp(sceneEnvironment_->earth, lightColour_, strength);
}

void ChestAnimation::Shake(float degrees) {
    cameraShake_.Kill();
    cameraShake_ = TweenBetween(this, degrees, 0.0f, 0.4f, [this](float amplitude) {
        const float phase = 70 * Time::time;
        chestCamera->transform->SetLocalEulerAngles(
            cameraRestAngles_ + amplitude * Vector3(std::sin(phase), 0, std::cos(0.7f * phase)));
    });
}

void ChestAnimation::StepAside(float seconds) {
    TweenLocalAxis(chestCamera->transform, 0, kSideStep, seconds).Eased(Ease::InOutCubic);
}

Vector2 ChestAnimation::Mouth() const {
    const Vector3 screenPoint = chestCamera->WorldToScreen(Rays[0]->object->Parent()->transform->Position());
    return Vector2(screenPoint) / chestCamera->Size();
}

} // namespace game
