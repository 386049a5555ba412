// The state of one step of the start-up. A manager's `Init` gets it, resets it, and completes it when its
// work is done, at once or frames later. Copies share the state. A routine can wait for it with co_await.
#pragma once

#include <memory>

namespace game {

class AsyncLoadProcess {
  public:
    void Reset() { *isDone_ = false; }
    void SetComplete() { *isDone_ = true; }
    bool IsDone() const { return *isDone_; }
    bool IsBusy() const { return !*isDone_; }

  private:
    std::shared_ptr<bool> isDone_ = std::make_shared<bool>(false);
};

// The name that the system managers use.
using AsyncProcess = AsyncLoadProcess;

} // namespace game
