// Ends functions, tweens and routines together:
//
//     tools.AddItem(battle.Run(Walk()));
//     tools.Dispose(); // the object can be used again
#pragma once

#include <functional>
#include <vector>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"

namespace game {

class DisposeTools {
  public:
    ~DisposeTools() { Dispose(); }
    void AddItem(std::function<void()> dispose) { disposables_.push_back(std::move(dispose)); }
    void AddItem(engine::Tween tween) { tweens_.push_back(std::move(tween)); }
    void AddItem(engine::RoutineHandle routine) { routines_.push_back(std::move(routine)); }

    void Dispose() {
        for (const auto& dispose : std::exchange(disposables_, {}))
            if (dispose) dispose();
        for (engine::Tween& tween : std::exchange(tweens_, {})) tween.Kill();
        for (engine::RoutineHandle& routine : std::exchange(routines_, {})) routine.Stop();
    }

  private:
    std::vector<std::function<void()>> disposables_;
    std::vector<engine::Tween> tweens_;
    std::vector<engine::RoutineHandle> routines_;
};

} // namespace game
