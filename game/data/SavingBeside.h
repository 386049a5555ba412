// While one lives, no change of the player's data waits for the disk, which takes up to a second when it is
// busy. A change is in the file's log when its call returns, as ever, so a killed game loses none; a thread
// brings the log to the disk ten times a second, so a power cut costs the last moment.
#pragma once

#include <future>
#include <string>

namespace game {

class SavingBeside {
  public:
    SavingBeside();  // brings all into the file itself; when that fails, changes go on waiting for the disk
    ~SavingBeside(); // the same
    SavingBeside(const SavingBeside&) = delete;

    // How a database saves without one: a change is on the disk when its call returns. One damaged byte costs
    // all that lies behind it in the log, so a deal, which fills three pages, goes into the file itself at
    // once, and single changes do soon.
    static constexpr const char* kOff = "pragma synchronous = full; pragma wal_autocheckpoint = 3";

  private:
    std::string file_;
    std::promise<void> end_;
    std::future<void> work_;
};

} // namespace game
