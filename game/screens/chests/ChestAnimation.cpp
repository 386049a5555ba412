#include "game/screens/chests/ChestAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/Environment.h"
#include "engine/services/Screen.h"

namespace game {

REGISTER_COMPONENT(ChestAnimation)

namespace {

constexpr float kFieldOfView = 25; // vertical field of view in degrees, on screens of 2:1 or wider
constexpr float kDistance = 2.9f;  // metres from the camera to the chest
constexpr float kSideStep = 0.68f; // metres that the camera moves sideways
constexpr int kMaxHeight = 1080;   // height of the picture; more detail isn't visible on flat faces

Color WithAlpha(Color colour, float alpha) {
    colour.a = alpha;
    return colour;
}

} // namespace

void ChestAnimation::OnCreated() {
    if (Shadow) Shadow->OwnMaterial()->SetTint({0, 0, 0, 0.35f});
    sceneEnvironment_ = chestCamera->environment;
    chestCamera->environment = litEnvironment_ = std::make_shared<Environment>(*sceneEnvironment_);
    restAngles_ = chestCamera->transform->LocalEulerAngles();
}

void ChestAnimation::OnDisabled() {
    if (picture_) picture_->Release(); // frees a large texture
}

std::shared_ptr<RenderTexture> ChestAnimation::Picture() {
    const Vector2 screen(Screen::Width(), Screen::Height());
    const Vector2 size = screen * std::min(1.0f, kMaxHeight / screen.y);
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    if (!picture_) picture_ = std::make_shared<RenderTexture>(width, height, 4);
    if (picture_->Width() != width || picture_->Height() != height) picture_->Resize(width, height);
    // Narrower screens keep the horizontal field of view, so that the chest isn't cut off.
    const float taller = std::max(1.0f, 2 * screen.y / screen.x);
    chestCamera->fieldOfView = glm::degrees(2 * std::atan(std::tan(glm::radians(kFieldOfView) / 2) * taller));
    chestCamera->target = picture_;
    chestCamera->SetEnabled(true);
    return picture_;
}

void ChestAnimation::Arrive(int grade) {
    const Color colour = colours.at(static_cast<size_t>(std::clamp(grade, 1, 6) - 1));
    for (const Ref<Renderer>& part : animator->object->AllBelow<Renderer>())
        for (size_t i = 0; i < part->SharedMaterials().size(); ++i)
            if (part->SharedMaterial(i)->name == "tint") part->OwnMaterial(i)->SetTint(colour);
    SetEffect(0);
    Tweens::Kill(chestCamera->transform);
    chestCamera->transform->SetLocalPosition({0, chestCamera->transform->LocalPosition().y, -kDistance});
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
    lightGrows_.Kill();
    lightFades_.Kill();
    light->SetActive(grade > 0);
    if (grade > 0) light_ = lights.at(static_cast<size_t>(std::min(grade, 6) - 1));
    if (grade <= 0) SetLightStrength(0);
    return light;
}

void ChestAnimation::Rattle(int grade) {
    constexpr float kBeforeShaking = 0.43f; // position in the idle animation, 0 to 1
    animator->Play("DaiJi", kBeforeShaking, 0.12f);
    Ref<SceneObject> light = SetLightColour(grade);
    light->transform->SetLocalScale({0.6f, 0.05f, 1});
    lightGrows_ = TweenScale(light->transform, {0.9f, 0.3f, 1}, kRattle).Eased(Ease::InQuad);
    lightFades_ = TweenBetween(this, 0.0f, 0.5f, kRattle, [this](float now) { SetLightStrength(now); });
    TweenLocalAxis(chestCamera->transform, 2, -kDistance + 0.4f, kRattle).Eased(Ease::InOutSine);
}

void ChestAnimation::SetEffect(int grade) {
    Ref<SceneObject> light = SetLightColour(grade);
    if (grade <= 0) return;
    const float strength = 0.12f + 0.08f * static_cast<float>(grade); // rarer rewards shine brighter
    lightFades_ =
        TweenBetween(this, 2 * strength, strength, 0.4f, [this](float now) { SetLightStrength(now); });
    SetLightStrength(2 * strength);
    light->transform->SetLocalScale({0.5f, 0.02f, 1});
    lightGrows_ = TweenScale(light->transform, 1, 0.3f).Eased(Ease::OutCubic);
    Sparks->color = WithAlpha(light_, 1);
    Sparks->colorB = colours.back(); // gold, as every chest contains some
    Sparks->Emit(10 + 12 * grade);
    Coins->Emit(6 + 4 * grade);
    Shake(0.15f * static_cast<float>(grade));
    const float near = kDistance - 0.05f * static_cast<float>(grade); // the camera jolts towards the chest
    TweenLocalAxis(chestCamera->transform, 2, -near, 0.08f).OnComplete([this] {
        TweenLocalAxis(chestCamera->transform, 2, -kDistance, 0.4f).Eased(Ease::InOutSine);
    });
}

void ChestAnimation::DimLight() {
    lightFades_ = TweenBetween(this, strength_, 0.1f, 0.5f, [this](float now) { SetLightStrength(now); });
}

void ChestAnimation::SetLightStrength(float strength) {
    strength_ = strength;
    Rays[0]->OwnMaterial()->SetTint(WithAlpha(light_, strength));
    const Color pale = Lerp(light_, {1, 1, 1, 1}, 0.5f);
    Rays[1]->OwnMaterial()->SetTint(WithAlpha(pale, strength * 0.7f));
    const float shares[] = {0.35f, 0.45f, 1};
    for (size_t i = 0; i < Pools.size(); ++i)
        Pools[i]->OwnMaterial()->SetTint(WithAlpha(i < 2 ? light_ : pale, strength * shares[i]));
    litEnvironment_->sky = Lerp(sceneEnvironment_->sky, light_, strength);
    litEnvironment_->earth = Lerp(sceneEnvironment_->earth, light_, strength);
}

void ChestAnimation::Shake(float degrees) {
    shakes_.Kill();
    shakes_ = TweenBetween(this, degrees, 0.0f, 0.4f, [this](float now) {
        const float beat = 70 * Time::time;
        chestCamera->transform->SetLocalEulerAngles(restAngles_ +
                                                    now * Vector3(std::sin(beat), 0, std::cos(0.7f * beat)));
    });
}

void ChestAnimation::StepAside(float seconds) {
    TweenLocalAxis(chestCamera->transform, 0, kSideStep, seconds).Eased(Ease::InOutCubic);
}

Vector2 ChestAnimation::Mouth() const {
    const Vector3 seen = chestCamera->WorldToScreen(Rays[0]->object->Parent()->transform->Position());
    return Vector2(seen) / chestCamera->Size();
}

} // namespace game
