#include "game/world/animals/AITransform.h"

#include "game/core/GamePlay.h"

namespace game {

// `endValue` is how white the model becomes, from 0 to 1.
void AITransform::SplashWhite(float endValue, float duration, float delay) {
    flashTween_.Kill();
    SetWhiteness(0);
    flashTween_ =
        TweenBetween(this, 0.0f, endValue, duration, [this](float whiteness) { SetWhiteness(whiteness); })
            .Delay(delay)
            .RealTime()
            .OnComplete([this] { SetWhiteness(0); });
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (gamePlay && gamePlay->GameCurve) flashTween_.Eased(gamePlay->GameCurve->aiWhiteCurve);
}

void AITransform::SetWhiteness(float whiteness) {
    if (Render) Render->OwnMaterial()->SetFloat("_Power", whiteness);
    for (const Ref<Renderer>& each : Renders) each->OwnMaterial()->SetFloat("_Power", whiteness);
}

} // namespace game
