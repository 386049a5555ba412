// Base of the managers that are plain objects: made on first use, there until the run ends. Their destructors
// must not call other managers, which may be gone by then.
#pragma once

#include "engine/frame/Runtime.h"
#include "game/core/Common.h"

namespace game {

// Runs a routine on the root object, which outlives every window and scene.
RoutineHandle StartOnRoot(Routine routine);

template <class T>
class Singleton {
  public:
    static T& Instance() { return engine::Runtime::Current().Part<T>(); }

    static RoutineHandle StartCoroutine(Routine routine) { return StartOnRoot(std::move(routine)); }
    static void StopCoroutine(RoutineHandle routine) { routine.Stop(); }
};

} // namespace game
