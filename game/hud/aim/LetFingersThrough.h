// What only shows something leaves the finger to the aim area below it: the hunter may press anywhere.
#pragma once

#include "engine/ui/controls/Button.h"
#include "game/ui/widgets/UIScrollBase.h"

namespace game {

inline void LetFingersThrough(const SceneObject& branch) {
    for (const Ref<Graphic>& each : branch.AllBelow<Graphic>(true))
        each->catchesTouches =
            each->object->NearestAbove<engine::Button>() || each->object->NearestAbove<UIScrollBase>();
}

} // namespace game
