#include "game/world/Movers.h"

#include "engine/frame/Time.h"

namespace game {

REGISTER_COMPONENT(FengChe)
REGISTER_COMPONENT(HuoChe)

// In real time, so that slow motion doesn't slow the sails.
void FengChe::OnUpdate() {
    transform->SetLocalRotation(transform->LocalRotation() * FromEuler(dir * (10 * Time::realDt)));
}

void HuoChe::OnStarted() {
    Ref<Transform> cart(transform);
    auto setPosition = [cart](Vector3 position) { cart->SetLocalPosition(position); };
    const Vector3 fromPos = transform->LocalPosition();
    sequence_ = Sequence();
    sequence_.AppendCall([setPosition, fromPos] { setPosition(fromPos); })
        .AppendInterval(preDelay)
        .Append(TweenBetween(cart, fromPos, toPos, duration, setPosition))
        .AppendInterval(afterDelay)
        .Target(this)
        .Loops(-1);
}

} // namespace game
