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
float BlackFlyTip::RestingHeight() const {
    RectTransform* toast = RectOf(object);
    RectTransform* parent = toast ? toast->ParentTransform() : nullptr;
    if (!parent || !PopupFrame::frontFrame) return targetY;
    constexpr float kGap = 20;
    const float halfHeightWithGap = toast->Height() / 2 + kGap;
    const Rect popupRect = RectOf(PopupFrame::frontFrame->object)->LocalRect(),
               parentRect = parent->LocalRect();
    auto heightInParent = [&](float y) {
        const Vector3 worldPoint = PopupFrame::frontFrame->transform->TransformPoint({0, y, 0});
        return parent->transform->InverseTransformPoint(worldPoint).y;
    };
    const float popupBottom = heightInParent(popupRect.y),
                popupTop = heightInParent(popupRect.y + popupRect.height);
    if (targetY - halfHeightWithGap >= popupTop || targetY + halfHeightWithGap <= popupBottom) return targetY;
    if (popupBottom - 2 * halfHeightWithGap >= parentRect.y) return popupBottom - halfHeightWithGap;
    if (popupTop + 2 * halfHeightWithGap <= parentRect.y + parentRect.height)
        return popupTop + halfHeightWithGap;
    return targetY;
}

void BlackFlyTip::PlayAnimation(float seconds) {
    constexpr float kRiseHeight = 80, kMoveSeconds = 0.2f, kStaySeconds = 0.8f, kSecondsPerByte = 0.02f;
    // A Chinese character has three bytes, and takes as long to read as three letters.
    const float readingSeconds =
        kMoveSeconds + kStaySeconds + kSecondsPerByte * static_cast<float>(TipText->text.size());
    const float leaveDelay = seconds > 0 ? seconds - kMoveSeconds : readingSeconds;
    Ref<CanvasGroup> group = object->GetOrAdd<CanvasGroup>();
    Tweens::Kill(object);
    Vector3 position = transform->LocalPosition();
    const float restingHeight = RestingHeight();
    transform->SetLocalPosition({position.x, restingHeight - kRiseHeight, position.z});
    group->alpha = 0;
    TweenLocalAxis(transform, 1, restingHeight, kMoveSeconds).Eased(Ease::OutQuad).RealTime();
    TweenAlpha(group, 1, kMoveSeconds).Eased(Ease::OutQuad).RealTime();
    TweenLocalAxis(transform, 1, restingHeight + kRiseHeight, kMoveSeconds)
        .Delay(leaveDelay)
        .Eased(Ease::InQuad)
        .RealTime();
    TweenAlpha(group, 0, kMoveSeconds).Delay(leaveDelay).Eased(Ease::InQuad).RealTime();
    // This timer runs in game time, so the toast returns to its pool later if the game is paused.
    auto timer = Timer::Create(leaveDelay + kMoveSeconds);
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
    bool isWrongAccount = error.find("3002") != std::string::npos || error.find("2002") != std::string::npos;
    BlackFlyTipSpawner::Instance()->SpawnBlackTip(
        Vector3(0), isWrongAccount ? Words("download15") : FormatText(Words("hunt_230"), error));
}

} // namespace game
