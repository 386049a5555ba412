// Flushes the player's database to the disk on a background thread.
// A change is in SQLite's write-ahead log when its call returns, so killing the game loses nothing. But it
// isn't on the disk yet, because waiting for a busy disk can take a second. So this class merges the log into
// the file twice a second (a checkpoint). A power cut or a damaged log costs at most the last second.
#pragma once

#include <atomic>
#include <future>
#include <string>

namespace game {

class Checkpointer {
  public:
    Checkpointer(const std::string& path, const std::string& password);
    ~Checkpointer(); // doesn't flush: closing the database does
    Checkpointer(const Checkpointer&) = delete;

    std::atomic<bool> isChanged = false; // set by the database after each change

  private:
    std::promise<void> stopRequest_;
    std::future<void> worker_;
};

} // namespace game
