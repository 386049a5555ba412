// One step of the start-up: a manager's `Init` gets it, marks it not done, and completes it when its work is
// finished, at once or frames later. Copies speak of the same step; a routine waits for it with co_await.
#pragma once

#include <memory>

namespace game {

class AsyncLoadProcess {
  public:
    void Reset() { *done_ = false; }
    void SetComplete() { *done_ = true; }
    bool IsDone() const { return *done_; }
    bool IsBusy() const { return !*done_; }

  private:
    std::shared_ptr<bool> done_ = std::make_shared<bool>(false);
};

// What the system managers call theirs.
using AsyncProcess = AsyncLoadProcess;

} // namespace game
