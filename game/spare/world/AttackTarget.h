// Something that flies at an animal's head: a thrown thing, a trained bird.
#pragma once

#include "game/spare/core/SceneTools.h"
#include "game/world/animals/AIBase.h"

namespace game::SceneTools {

// `complete` hears whether the head was reached; not when the animal has died or gone before.
void DoAttackTarget(Ref<Transform> self, Ref<AIBase> targetAI, float speed, bool timeScale,
                    std::function<void(bool)> complete, Vector3 offset = Vector3(0));

} // namespace game::SceneTools
