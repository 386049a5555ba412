#include "game/screens/chests/ChestAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/services/Screen.h"

namespace game {

REGISTER_COMPONENT(ChestAnimation)

namespace {

constexpr float kLens = 25;       // degrees, where the screen is twice as wide as high
constexpr float kAway = 2.9f;     // metres, of the camera
constexpr float kAside = 0.68f;   // metres
constexpr int kMostPixels = 1080; // in height: more isn't seen on flat faces

Color Seen(Color colour, float alpha) {
    colour.a = alpha;
    return colour;
}

} // namespace

void ChestAnimation::OnCreated() {
    if (Shadow) Shadow->OwnMaterial()->SetTint({0, 0, 0, 0.35f});
}

void ChestAnimation::OnDisabled() {
    if (picture_) picture_->Release(); // a large one
}

std::shared_ptr<RenderTexture> ChestAnimation::Picture() {
    const Vector2 screen(engine::Screen::Width(), engine::Screen::Height());
    const Vector2 size = screen * std::min(1.0f, kMostPixels / screen.y);
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    if (!picture_) picture_ = std::make_shared<RenderTexture>(width, height, 4);
    if (picture_->Width() != width || picture_->Height() != height) picture_->Resize(width, height);
    // Narrower screens show more above and below, not a smaller chest.
    const float taller = std::max(1.0f, 2 * screen.y / screen.x);
    chestCamera->fieldOfView = glm::degrees(2 * std::atan(std::tan(glm::radians(kLens) / 2) * taller));
    chestCamera->target = picture_;
    chestCamera->SetEnabled(true);
    return picture_;
}

void ChestAnimation::Arrive(int grade) {
    const Color colour = colours.at(static_cast<size_t>(std::clamp(grade, 1, 6) - 1));
    for (const Ref<engine::Renderer>& part : animator->object->AllBelow<engine::Renderer>())
        for (size_t i = 0; i < part->SharedMaterials().size(); ++i)
            if (part->SharedMaterial(i)->name == "tint") part->OwnMaterial(i)->SetTint(colour);
    SetEffect(0);
    Tweens::Kill(chestCamera->transform);
    chestCamera->transform->SetLocalPosition({0, chestCamera->transform->LocalPosition().y, -kAway});
    animator->Play("DaiJi");
    playableDirector->Stop();
    playableDirector->Play();
    playableDirector->Evaluate(); // not a frame where it stood last
}

void ChestAnimation::PlayAnim(const std::string& name) {
    if (name == "ZaiCiDakai")
        animator->Trigger("zaici");
    else
        animator->Play(name);
}

Ref<SceneObject> ChestAnimation::LightOf(int grade) {
    Ref<SceneObject> light = Rays[0]->object->Parent();
    grows_.Kill();
    fades_.Kill();
    light->SetActive(grade > 0);
    if (grade > 0) light_ = lights.at(static_cast<size_t>(std::min(grade, 6) - 1));
    return light;
}

void ChestAnimation::Rattle(int grade) {
    constexpr float kBeforeItShakes = 0.43f; // as a share of how it waits
    animator->Play("DaiJi", kBeforeItShakes, 0.12f);
    Ref<SceneObject> light = LightOf(grade);
    light->transform->SetLocalScale({0.6f, 0.05f, 1});
    grows_ = TweenScale(light->transform, {0.9f, 0.3f, 1}, kRattle).Eased(Ease::InQuad);
    fades_ = TweenBetween(this, 0.0f, 0.5f, kRattle, [this](float now) { Light(now); });
    TweenLocalAxis(chestCamera->transform, 2, -kAway + 0.4f, kRattle).Eased(Ease::InOutSine);
}

void ChestAnimation::SetEffect(int grade) {
    Ref<SceneObject> light = LightOf(grade);
    if (grade <= 0) return;
    Light(0.12f + 0.08f * static_cast<float>(grade)); // the rarer, the brighter
    light->transform->SetLocalScale({0.5f, 0.02f, 1});
    grows_ = TweenScale(light->transform, 1, 0.3f).Eased(Ease::OutCubic);
    Sparks->color = Seen(light_, 1);
    Sparks->colorB = colours.back(); // gold lies in each chest
    Sparks->Emit(10 + 12 * grade);
    const float near = kAway - 0.05f * static_cast<float>(grade); // the view flinches
    TweenLocalAxis(chestCamera->transform, 2, -near, 0.08f).OnComplete([this] {
        TweenLocalAxis(chestCamera->transform, 2, -kAway, 0.4f).Eased(Ease::InOutSine);
    });
}

void ChestAnimation::Calm() {
    fades_ = TweenBetween(this, strength_, 0.1f, 0.5f, [this](float now) { Light(now); });
}

void ChestAnimation::Light(float strength) {
    strength_ = strength;
    Rays[0]->OwnMaterial()->SetTint(Seen(light_, strength));
    Rays[1]->OwnMaterial()->SetTint(Seen(Lerp(light_, {1, 1, 1, 1}, 0.5f), strength * 0.7f));
}

void ChestAnimation::StepAside(float seconds) {
    TweenLocalAxis(chestCamera->transform, 0, kAside, seconds).Eased(Ease::InOutCubic);
}

Vector2 ChestAnimation::Mouth() const {
    const Vector3 seen = chestCamera->WorldToScreen(Rays[0]->object->Parent()->transform->Position());
    return Vector2(seen) / chestCamera->Size();
}

} // namespace game
