#include "game/spare/world/AttackTarget.h"

#include "game/core/Async.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

static Async::Task MoveToHead(Ref<Transform> mover, Ref<AIBase> targetAI, float speed, bool isScaledTime,
                              std::function<void(bool)> onComplete, Vector3 headOffset) {
    auto headIfAlive = [&]() -> Ref<Transform> {
        const bool isAlive = targetAI && !targetAI->isDead() && targetAI->aiView;
        return isAlive ? targetAI->aiView->HeadPoint : nullptr;
    };
    while (mover && headIfAlive() &&
           !SceneTools::StepTowards(*mover, headIfAlive()->Position() + headOffset, speed, isScaledTime))
        co_await Async::WaitForEndOfFrame();
    if (onComplete) onComplete(mover && headIfAlive());
}

void SceneTools::DoAttackTarget(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                                std::function<void(bool)> onComplete, Vector3 headOffset) {
    MoveToHead(self, targetAI, speed, timeScale, std::move(onComplete), headOffset);
}

} // namespace game
