// Collects functions, tweens and routines. `Dispose` calls the functions, and stops the tweens and routines:
//
//     tools.AddItem(battle.Run(Walk()));
//     tools.Dispose(); // the object can be used again
#pragma once

#include <functional>
#include <vector>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "game/core/Common.h"

namespace game {

class DisposeTools {
  public:
    ~DisposeTools() { Dispose(); }
    void AddItem(std::function<void()> onDispose) { disposeCallbacks_.push_back(std::move(onDispose)); }
    void AddItem(Tween tween) { tweens_.push_back(std::move(tween)); }
    void AddItem(RoutineHandle routine) { routines_.push_back(std::move(routine)); }

    void Dispose() {
        for (const auto& onDispose : std::exchange(disposeCallbacks_, {}))
            if (onDispose) onDispose();
        for (Tween& tween : std::exchange(tweens_, {})) tween.Kill();
        for (RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
    }

  private:
    std::vector<std::function<void()>> disposeCallbacks_;
    std::vector<Tween> tweens_;
    std::vector<RoutineHandle> routines_;
};

} // namespace game
