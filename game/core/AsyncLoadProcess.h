// The state of one step of the start-up. A manager's `Init` gets it, resets it, and completes it when its
// work is done, at once or frames later. Copies share the state. A routine can wait for it with co_await.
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

// The name that the system managers use.
using AsyncProcess = AsyncLoadProcess;

} // namespace game
