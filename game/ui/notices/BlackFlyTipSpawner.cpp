#include "game/ui/notices/BlackFlyTipSpawner.h"

#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "game/time/Timer.h"

namespace game {

REGISTER_COMPONENT(BlackFlyTip)
REGISTER_COMPONENT(BlackFlyTipSpawner)

void BlackFlyTip::Init(Vector3 position, const std::string& tip) {
    transform->SetPosition(position);
    if (RectTransform* rect = RectOf(object)) rect->SetZ(0);
    SetText(tip);
    PlayAnimation();
}

void BlackFlyTip::SetText(const std::string& tip) {
    TipText->text = tip;
}

void BlackFlyTip::PlayAnimation() {
    constexpr float kRise = 80, kSeconds = 0.2f, kStay = 0.8f;
    Ref<CanvasGroup> group = object->GetOrAdd<CanvasGroup>();
    Tweens::Kill(object);
    Vector3 place = transform->LocalPosition();
    transform->SetLocalPosition({place.x, targetY - kRise, place.z});
    group->alpha = 0;
    TweenLocalAxis(transform, 1, targetY, kSeconds).Eased(Ease::OutQuad).RealTime();
    TweenAlpha(group, 1, kSeconds).Eased(Ease::OutQuad).RealTime();
    TweenLocalAxis(transform, 1, targetY + kRise, kSeconds).Delay(kStay).Eased(Ease::InQuad).RealTime();
    TweenAlpha(group, 0, kSeconds).Delay(kStay).Eased(Ease::InQuad).RealTime();
    // Back to the pool by the game's clock.
    auto timer = Timer::Create(1);
    timer->OnComplete.Add(this, &BlackFlyTip::OnComplete);
    timer->Start();
}

void BlackFlyTip::OnComplete() {
    if (auto spawner = BlackFlyTipSpawner::Instance()) spawner->BlackTipPool->Remove(object);
}

void BlackFlyTipSpawner::OnCreated() {
    BlackTipPool = std::make_unique<GameObjectPool>(BlackTipPrefab, object);
}

void BlackFlyTipSpawner::SpawnBlackTip(Vector3 position, const std::string& tip) {
    BlackTipPool->Spawn()->Get<BlackFlyTip>()->Init(position, tip);
}

void BlackFlyTipSpawner::Show(const std::string& tip) {
    if (auto spawner = Instance()) spawner->SpawnBlackTip(Vector3(0), tip);
}

} // namespace game
