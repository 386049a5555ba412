// Runs a function on its own thread. The destructor waits for the thread.
#pragma once

#include <functional>
#include <thread>
#include <utility>

namespace game {

class MThreadForWriteData {
  public:
    explicit MThreadForWriteData(std::function<void()> work) : action(std::move(work)) {}
    ~MThreadForWriteData() { Join(); }
    MThreadForWriteData(const MThreadForWriteData&) = delete;

    void Start() {
        Join();
        thread = std::thread(action);
    }

  private:
    void Join() {
        if (thread.joinable()) thread.join();
    }

    std::function<void()> action;
    std::thread thread;
};

} // namespace game
