#include "game/core/ProgressTipTools.h"

#include "engine/base/Log.h"
#include "game/core/GameDebug.h"

namespace game {

constexpr float kStallSeconds = 60;

void ProgressTipTools::AddProgress(const std::string& step) {
    if (!isStartingUp_) return;
    currentStep_ = step;
    if (longTimeWaitCallback) longTimeWaitCallback(false);
    ++stepCount_;
    GameDebug::Log("ProgressTip " + step);
    stallTimer_.Cancel();
    stallTimer_ = After(kStallSeconds, engine::Clock::Real, [this] {
        if (longTimeWaitCallback) longTimeWaitCallback(true);
    });
    if (logListenerId_ == 0)
        logListenerId_ = Log::Listen([this](const Log::Line& line) {
            if (line.level != LogLevel::Error) return;
            std::lock_guard lock(lastErrorMutex_);
            lastError_ = "\n" + line.text + "\n" + line.trace;
        });
}

void ProgressTipTools::EndProgress() {
    isStartingUp_ = false;
    stepCount_ = 0;
    if (logListenerId_ != 0) Log::Unlisten(std::exchange(logListenerId_, 0));
    stallTimer_.Cancel();
    std::lock_guard lock(lastErrorMutex_);
    lastError_.clear();
}

std::string ProgressTipTools::errorTip() {
    std::lock_guard lock(lastErrorMutex_);
    return lastError_;
}

} // namespace game
