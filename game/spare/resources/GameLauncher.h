// Looks before the game whether the server has newer content of this version, and takes it. A first run only
// notes its version, and a version with another first or second number needs another game.
#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Routine.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"

namespace game {

class GameLauncher {
  public:
    GameLauncher() = default;
    ~GameLauncher();
    GameLauncher(const GameLauncher&) = delete;

    Event<> OnUpdateStart, OnUpdateComplete;
    Event<float> OnUpdating;
    Event<const std::string&> OnUpdateFaild;

    AsyncLoadProcess Init(); // keep the launcher until it is complete
    static float GetUpdateProgress();

  private:
    Routine Launch(AsyncLoadProcess process);
    void Start() { OnUpdateStart.Raise(); }
    void Updating(float progress) { OnUpdating.Raise(progress); }
    void Complete() { OnUpdateComplete.Raise(); }
    void Faild(const std::string& what) { OnUpdateFaild.Raise(what); }
    void StopListening();

    RoutineHandle launching_;
};

} // namespace game
