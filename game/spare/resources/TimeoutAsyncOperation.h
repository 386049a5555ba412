// Waits until something is done, but no longer than a number of seconds:
//
//     auto wait = std::make_shared<TimeoutAsyncOperation>([load] { return load->IsBusy(); }, 10);
//     co_await wait;
//     if (wait->IsTimeout) …
//
#pragma once

#include <functional>

#include "engine/frame/Time.h"
#include "game/core/Common.h"

namespace game {

class TimeoutAsyncOperation {
  public:
    TimeoutAsyncOperation(std::function<bool()> isBusy, int seconds)
        : isBusy_(std::move(isBusy)), timeout_(seconds) {}

    bool IsTimeout = false; // true if it wasn't done in time
    bool IsBusy() {
        const bool isWorking = isBusy_();
        IsTimeout = isWorking && Time::realTime - waitStartTime_ >= timeout_;
        return isWorking && !IsTimeout;
    }

  private:
    std::function<bool()> isBusy_;
    int timeout_;                           // seconds
    double waitStartTime_ = Time::realTime; // when the wait began
};

} // namespace game
