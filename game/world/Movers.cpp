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
    auto put = [cart](Vector3 place) { cart->SetLocalPosition(place); };
    const Vector3 fromPos = transform->LocalPosition();
    sequence_ = Sequence();
    sequence_.AppendCall([put, fromPos] { put(fromPos); })
        .AppendInterval(preDelay)
        .Append(TweenBetween(cart, fromPos, toPos, duration, put))
        .AppendInterval(afterDelay)
        .Target(this)
        .Loops(-1);
}

} // namespace game
