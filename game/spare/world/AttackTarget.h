// Moves something to an animal's head, such as a thrown object or a trained bird.
#pragma once

#include "game/spare/core/SceneTools.h"
#include "game/world/animals/AIBase.h"

namespace game::SceneTools {

// Passes `complete` whether the head was reached. It wasn't if the animal died or was destroyed first.
void DoAttackTarget(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                    std::function<void(bool)> complete, Vector3 offset = Vector3(0));

} // namespace game::SceneTools
