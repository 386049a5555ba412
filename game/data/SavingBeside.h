// A change of the player's data is in SQLite's log when its call returns, so a killed game loses none. It
// doesn't wait for the disk, which takes up to a second when it is busy: twice a second, this brings the log
// into the file beside the game. So a power cut, or damage to the log, costs the last second at most.
#pragma once

#include <atomic>
#include <future>
#include <string>

namespace game {

class SavingBeside {
  public:
    SavingBeside(const std::string& path, const std::string& password);
    ~SavingBeside(); // closing the file then brings the rest there
    SavingBeside(const SavingBeside&) = delete;

    std::atomic<bool> isChanged = false;

  private:
    std::promise<void> end_;
    std::future<void> work_;
};

} // namespace game
