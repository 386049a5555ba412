// Shows and hides the parts of a window with an animation:
//
//     Appear(BattleStartObj, true);
//
// A part that is shown plays the tweens from its layout, or fades in if it has none. A part that is hidden
// fades out first and ignores touches meanwhile. Runs in real time, so slow motion doesn't affect it.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

void Appear(const Ref<SceneObject>& object, bool isShown);

// The same for a component's object. Does nothing if `component` is null, because the layout doesn't have it.
template <class T>
void Appear(const Ref<T>& component, bool isShown) {
    if (component) Appear(Ref<SceneObject>(component->object), isShown);
}

// Fades in a row of a list, which is active already. Each row starts a little later than the one before it.
void FadeIn(const Ref<SceneObject>& row, size_t index);

} // namespace game
