#include "game/ui/notices/BlackFlyTipSpawner.h"

#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/time/Timer.h"

namespace game {

REGISTER_COMPONENT(BlackFlyTip)
REGISTER_COMPONENT(BlackFlyTipSpawner)
REGISTER_COMPONENT(PopupFrame)

void BlackFlyTip::Init(Vector3 position, const std::string& tip, float seconds) {
    transform->SetPosition(position);
    if (RectTransform* rect = RectOf(object)) rect->SetZ(0);
    SetText(tip);
    PlayAnimation(seconds);
}

void BlackFlyTip::SetText(const std::string& tip) {
    TipText->text = tip;
}

// Returns the height at which the toast rests: `targetY`, or just below or above a popup that it would cover
// there. If neither place has room, it covers the popup.
float BlackFlyTip::RestingPlace() const {
    RectTransform* toast = RectOf(object);
    RectTransform* screen = toast ? toast->ParentTransform() : nullptr;
    if (!screen || !PopupFrame::inFront) return targetY;
    constexpr float kGap = 20;
    const float half = toast->Height() / 2 + kGap;
    const Rect popup = RectOf(PopupFrame::inFront->object)->LocalRect(), all = screen->LocalRect();
    auto height = [&](float y) {
        const Vector3 world = PopupFrame::inFront->transform->TransformPoint({0, y, 0});
        return screen->transform->InverseTransformPoint(world).y;
    };
    const float bottom = height(popup.y), top = height(popup.y + popup.height);
    if (targetY - half >= top || targetY + half <= bottom) return targetY;
    if (bottom - 2 * half >= all.y) return bottom - half;
    if (top + 2 * half <= all.y + all.height) return top + half;
    return targetY;
}

void BlackFlyTip::PlayAnimation(float seconds) {
    constexpr float kRise = 80, kSeconds = 0.2f, kStay = 0.8f, kPerByte = 0.02f;
    // A Chinese character has three bytes, and takes as long to read as three letters.
    const float read = kSeconds + kStay + kPerByte * static_cast<float>(TipText->text.size());
    const float leaves = seconds > 0 ? seconds - kSeconds : read;
    Ref<CanvasGroup> group = object->GetOrAdd<CanvasGroup>();
    Tweens::Kill(object);
    Vector3 place = transform->LocalPosition();
    const float rests = RestingPlace();
    transform->SetLocalPosition({place.x, rests - kRise, place.z});
    group->alpha = 0;
    TweenLocalAxis(transform, 1, rests, kSeconds).Eased(Ease::OutQuad).RealTime();
    TweenAlpha(group, 1, kSeconds).Eased(Ease::OutQuad).RealTime();
    TweenLocalAxis(transform, 1, rests + kRise, kSeconds).Delay(leaves).Eased(Ease::InQuad).RealTime();
    TweenAlpha(group, 0, kSeconds).Delay(leaves).Eased(Ease::InQuad).RealTime();
    // This timer runs in game time, so the toast returns to its pool later if the game is paused.
    auto timer = Timer::Create(leaves + kSeconds);
    timer->OnComplete.Add(this, &BlackFlyTip::OnComplete);
    timer->Start();
}

void BlackFlyTip::OnComplete() {
    if (auto spawner = BlackFlyTipSpawner::Instance()) spawner->BlackTipPool->Remove(object);
}

void BlackFlyTipSpawner::OnCreated() {
    BlackTipPool = std::make_unique<GameObjectPool>(BlackTipPrefab, object);
}

void BlackFlyTipSpawner::SpawnBlackTip(Vector3 position, const std::string& tip, float seconds) {
    BlackTipPool->Spawn()->Get<BlackFlyTip>()->Init(position, tip, seconds);
}

void BlackFlyTipSpawner::Show(const std::string& tip, float seconds) {
    if (auto spawner = Instance()) spawner->SpawnBlackTip(Vector3(0), tip, seconds);
}

void Util::ShowNetLoginErrorTip(const std::string& error) {
    bool known = error.find("3002") != std::string::npos || error.find("2002") != std::string::npos;
    BlackFlyTipSpawner::Instance()->SpawnBlackTip(Vector3(0), known ? Words("download15")
                                                                    : FormatText(Words("hunt_230"), error));
}

} // namespace game
