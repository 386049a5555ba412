// Nothing in a window just appears or vanishes:
//
//     Appear(BattleStartObj, true);
//
// What comes plays the tweens that its layout gives it, or fades in when it has none. What goes fades out,
// takes no touches meanwhile, and is hidden then. Real time: slow motion doesn't stretch it.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

void Appear(const Ref<SceneObject>& thing, bool isShown);

// The same for a component's object; a part that the layout lacks is left alone.
template <class T>
void Appear(const Ref<T>& part, bool isShown) {
    if (part) Appear(Ref<SceneObject>(part->object), isShown);
}

// A row of a list, which is there already, comes in after those before it.
void ComeIn(const Ref<SceneObject>& row, size_t place);

} // namespace game
