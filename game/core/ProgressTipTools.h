// Tracks the steps of the start-up, and reports when a step takes longer than 60 seconds.
#pragma once

#include <functional>
#include <mutex>
#include <string>

#include "engine/frame/Timers.h"
#include "game/core/Singleton.h"

namespace game {

class ProgressTipTools : public Singleton<ProgressTipTools> {
  public:
    ~ProgressTipTools() { EndProgress(); }

    void StartTip() { isStartingUp_ = true; }
    void AddProgress(const std::string& step); // ignored outside the start-up
    void EndProgress();

    const std::string& currentTip() const { return currentStep_; } // the current step
    int index() const { return stepCount_; } // number of steps so far; 0 outside the start-up
    std::string errorTip();                  // the last error that was logged during the start-up

    std::function<void(bool isStalled)> longTimeWaitCallback; // false as soon as the next step begins

  private:
    bool isStartingUp_ = false;
    int stepCount_ = 0;
    std::string currentStep_;
    Cancellable stallTimer_;
    int logListenerId_ = 0;
    std::mutex lastErrorMutex_; // worker threads log, too
    std::string lastError_;
};

} // namespace game
