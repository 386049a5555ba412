#include "game/core/ProgressTipTools.h"

#include "engine/base/Log.h"
#include "game/core/GameDebug.h"

namespace game {

constexpr float kStallSeconds = 60;

void ProgressTipTools::AddProgress(const std::string& step) {
    if (!haveStart_) return;
    currentTip_ = step;
    if (longTimeWaitCallback) longTimeWaitCallback(false);
    ++index_;
    GameDebug::Log("ProgressTip " + step);
    stallTimer_.Cancel();
    stallTimer_ = After(kStallSeconds, engine::Clock::Real, [this] {
        if (longTimeWaitCallback) longTimeWaitCallback(true);
    });
    if (logListenerId_ == 0)
        logListenerId_ = Log::Listen([this](const Log::Line& line) {
            if (line.level != LogLevel::Error) return;
            std::lock_guard lock(errorTipMutex_);
            errorTip_ = "\n" + line.text + "\n" + line.trace;
        });
}

void ProgressTipTools::EndProgress() {
    haveStart_ = false;
    index_ = 0;
    if (logListenerId_ != 0) Log::Unlisten(std::exchange(logListenerId_, 0));
    stallTimer_.Cancel();
    std::lock_guard lock(errorTipMutex_);
    errorTip_.clear();
}

std::string ProgressTipTools::errorTip() {
    std::lock_guard lock(errorTipMutex_);
    return errorTip_;
}

} // namespace game
