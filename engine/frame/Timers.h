// One-shot timers. They belong to no object, so only `Cancel` stops them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

enum class Clock { Scaled, Real };

struct TimerTask;

class Cancellable {
  public:
    Cancellable() = default;
    explicit Cancellable(std::shared_ptr<TimerTask> task) : task_(std::move(task)) {}
    void Cancel();
    bool Pending() const;

  private:
    std::shared_ptr<TimerTask> task_;
};

class Timers {
  public:
    Timers();
    ~Timers();
    static Timers& Current();

    Cancellable After(float seconds, Clock clock, std::function<void()> work);
    Cancellable AfterFrames(int frames, std::function<void()> work);
    void Run();

  private:
    std::vector<std::shared_ptr<TimerTask>> tasks_;
};

inline Cancellable After(float seconds, Clock clock, std::function<void()> work) {
    return Timers::Current().After(seconds, clock, std::move(work));
}
inline Cancellable AfterFrames(int frames, std::function<void()> work) {
    return Timers::Current().AfterFrames(frames, std::move(work));
}

} // namespace engine
