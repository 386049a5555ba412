#include "game/spare/world/AttackTarget.h"

#include "game/core/Async.h"
#include "game/world/animals/HuntAITransform.h"

namespace game {

static Async::Task Attack(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                          std::function<void(bool)> complete, Vector3 offset) {
    auto head = [&]() -> Ref<Transform> {
        const bool lives = targetAI && !targetAI->isDead() && targetAI->aiView;
        return lives ? targetAI->aiView->HeadPoint : nullptr;
    };
    while (self && head() && !SceneTools::StepTowards(*self, head()->Position() + offset, speed, timeScale))
        co_await Async::WaitForEndOfFrame();
    if (complete) complete(self && head());
}

void SceneTools::DoAttackTarget(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                                std::function<void(bool)> complete, Vector3 offset) {
    Attack(self, targetAI, speed, timeScale, std::move(complete), offset);
}

} // namespace game
