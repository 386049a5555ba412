#include "game/ui/widgets/FlyingCoins.h"

#include "engine/base/Random.h"
#include "engine/frame/Tween.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_COMPONENT(FlyingCoins)

void FlyingCoins::Fly(const Ref<Image>& from, const Ref<Transform>& to, std::function<void()> onArrived) {
    constexpr int kCoinCount = 6;
    object->SetActive(true);
    std::erase_if(flyingCoins_, [](const Ref<Image>& coin) { return !coin; });
    const Vector3 start = from->transform->Position(), end = to->Position();
    for (int i = 0; i < kCoinCount; ++i) {
        auto coin = Instantiate(GetEffect->object, object)->Get<Image>();
        flyingCoins_.push_back(coin);
        coin->object->SetActive(true);
        coin->sprite = from->sprite;
        coin->transform->SetPosition(start);
        const float delay = 0.05f * static_cast<float>(i);
        const Vector3 scatterOffset(Random::Float(-120, 120), Random::Float(-70, 110), 0);
        Sequence()
            .Append(TweenPosition(coin->transform, start + scatterOffset, 0.16f).Eased(Ease::OutQuad))
            .Append(TweenPosition(coin->transform, end, 0.36f).Delay(delay).Eased(Ease::InCubic))
            .AppendCall([coin, onArrived] {
                Destroy(coin->object);
                if (onArrived) onArrived();
            })
            .Target(coin);
    }
}

void FlyingCoins::OnDisabled() {
    for (const Ref<Image>& coin : std::exchange(flyingCoins_, {}))
        if (coin) Destroy(coin->object);
}

} // namespace game
