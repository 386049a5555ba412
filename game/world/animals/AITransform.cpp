#include "game/world/animals/AITransform.h"

#include "game/core/GamePlay.h"

namespace game {

void AITransform::SplashWhite(float endValue, float duration, float delay) {
    flash_.Kill();
    SetWhite(0);
    flash_ = TweenBetween(this, 0.0f, endValue, duration, [this](float white) { SetWhite(white); })
                 .Delay(delay)
                 .RealTime()
                 .OnComplete([this] { SetWhite(0); });
    Ref<GamePlay> root = GamePlay::Instance();
    if (root && root->GameCurve) flash_.Eased(root->GameCurve->aiWhiteCurve);
}

void AITransform::SetWhite(float value) {
    if (Render) Render->OwnMaterial()->SetFloat("_Power", value);
    for (const Ref<Renderer>& each : Renders) each->OwnMaterial()->SetFloat("_Power", value);
}

} // namespace game
