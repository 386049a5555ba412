// Base of the managers that are plain objects: made on first use, there until the run ends. Their destructors
// must not call other managers, which may be gone by then.
#pragma once

#include <memory>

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

// Where a class keeps its one object if a step of the start makes it: none before, and none once the run has
// ended.
//
//     static inline OfThisRun<Player> player;
template <class T>
class OfThisRun {
  public:
    void operator=(std::unique_ptr<T> made) { Kept() = std::move(made); }
    T* get() const { return engine::Runtime::Exists() ? Kept().get() : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }

  private:
    struct Place {
        std::unique_ptr<T> object;
    };
    static std::unique_ptr<T>& Kept() { return engine::Runtime::Current().Part<Place>().object; }
};

} // namespace game
