// Runs a function on its own thread. The destructor waits for the thread.
#pragma once

#include <functional>
#include <thread>
#include <utility>

namespace game {

class MThreadForWriteData {
  public:
    explicit MThreadForWriteData(std::function<void()> work) : action(std::move(work)) {}
    ~MThreadForWriteData() { JoinThread(); }
    MThreadForWriteData(const MThreadForWriteData&) = delete;

    void Start() {
        JoinThread();
        thread = std::thread(action);
    }

  private:
    void JoinThread() {
        if (thread.joinable()) thread.join();
    }

    std::function<void()> action; // what the thread runs
    std::thread thread;
};

} // namespace game
