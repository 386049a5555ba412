#include "game/world/animals/AITransform.h"

#include "game/core/GamePlay.h"

namespace game {

void AITransform::SplashWhite(float endValue, float duration, float delay) {
    flash_.Kill();
    SetWhiteness(0);
    flash_ =
        TweenBetween(this, 0.0f, endValue, duration, [this](float whiteness) { SetWhiteness(whiteness); })
            .Delay(delay)
            .RealTime()
            .OnComplete([this] { SetWhiteness(0); });
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (gamePlay && gamePlay->GameCurve) flash_.Eased(gamePlay->GameCurve->aiWhiteCurve);
}

void AITransform::SetWhiteness(float whiteness) {
    if (Render) Render->OwnMaterial()->SetFloat("_Power", whiteness);
    for (const Ref<Renderer>& each : Renders) each->OwnMaterial()->SetFloat("_Power", whiteness);
}

} // namespace game
