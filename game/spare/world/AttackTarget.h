// Moves something to an animal's head, such as a thrown object or a trained bird.
#pragma once

#include "game/spare/core/SceneTools.h"
#include "game/world/animals/AIBase.h"

namespace game::SceneTools {

// Calls `onComplete(true)` once the head is reached, or `onComplete(false)` if the animal dies or `self` is
// destroyed. With `timeScale`, `self` moves in scaled time, otherwise in real time.
void DoAttackTarget(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                    std::function<void(bool)> onComplete, Vector3 headOffset = Vector3(0));

} // namespace game::SceneTools
