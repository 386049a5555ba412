// Lets touches pass through all widgets below `root` that are no buttons or aiming areas, so that the player
// can aim anywhere.
#pragma once

#include "engine/ui/controls/Button.h"
#include "game/ui/widgets/UIScrollBase.h"

namespace game {

inline void LetTouchesThrough(const SceneObject& root) {
    for (const Ref<Graphic>& each : root.AllBelow<Graphic>(true))
        each->catchesTouches =
            each->object->NearestAbove<Button>() || each->object->NearestAbove<UIScrollBase>();
}

} // namespace game
