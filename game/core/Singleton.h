// Base of managers that are plain objects. They are created on first use and destroyed when the run ends.
// Their destructors must not use other managers, which may already be destroyed.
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
    static T& Instance() { return Runtime::Current().Part<T>(); }

    static RoutineHandle StartCoroutine(Routine routine) { return StartOnRoot(std::move(routine)); }
    static void StopCoroutine(RoutineHandle routine) { routine.Stop(); }
};

// Holds the only object of a class that a step of the start-up creates. Null before that step and after the
// run.
//
//     static inline OfThisRun<Player> player;
template <class T>
class OfThisRun {
  public:
    void operator=(std::unique_ptr<T> newObject) { StoredObject() = std::move(newObject); }
    T* get() const { return Runtime::Exists() ? StoredObject().get() : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }

  private:
    struct Holder {
        std::unique_ptr<T> object;
    };
    static std::unique_ptr<T>& StoredObject() { return Runtime::Current().Part<Holder>().object; }
};

} // namespace game
