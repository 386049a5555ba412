// Before the game starts, updates its content from the server. On the first run, only stores the game's
// version. Does nothing if the server has another major or minor version, because that needs a new build.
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

    AsyncLoadProcess Init(); // keep the launcher alive until it completes
    static float GetUpdateProgress();

  private:
    Routine UpdateContent(AsyncLoadProcess process);
    void ForwardStart() { OnUpdateStart.Raise(); }
    void ForwardProgress(float progress) { OnUpdating.Raise(progress); }
    void ForwardComplete() { OnUpdateComplete.Raise(); }
    void ForwardFailure(const std::string& error) { OnUpdateFaild.Raise(error); }
    void StopForwardingEvents();

    RoutineHandle updateRoutine_;
};

} // namespace game
