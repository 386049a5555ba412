#include "engine/frame/Timers.h"

#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"

namespace engine {

struct TimerTask {
    std::function<void()> work; // empty once it has run or was cancelled
    Clock clock = Clock::Scaled;
    double dueTime = 0;
    int64_t dueFrame = 0;
};

namespace {
Timers* currentTimers = nullptr;
}

Timers::Timers() {
    currentTimers = this;
}
Timers::~Timers() {
    currentTimers = nullptr;
}

Timers& Timers::Current() {
    if (!currentTimers) throw std::logic_error("there is no runtime for timers");
    return *currentTimers;
}

Cancellable Timers::After(float seconds, Clock clock, std::function<void()> work) {
    double now = clock == Clock::Real ? Time::realTime : Time::time;
    auto task = std::make_shared<TimerTask>(
        TimerTask{std::move(work), clock, now + seconds - Time::kSlack, Time::frame + 1});
    tasks_.push_back(task);
    return Cancellable(task);
}

Cancellable Timers::AfterFrames(int frames, std::function<void()> work) {
    auto task = std::make_shared<TimerTask>(TimerTask{std::move(work), Clock::Real, 0, Time::frame + frames});
    tasks_.push_back(task);
    return Cancellable(task);
}

void Timers::Run() {
    for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
        std::shared_ptr<TimerTask> task = tasks_[i];
        double now = task->clock == Clock::Real ? Time::realTime : Time::time;
        if (!task->work || now < task->dueTime || Time::frame < task->dueFrame) continue;
        std::function<void()> work = std::exchange(task->work, nullptr);
        Guarded("a timer", nullptr, work);
    }
    std::erase_if(tasks_, [](const auto& task) { return !task->work; });
}

void Cancellable::Cancel() {
    if (task_) task_->work = nullptr;
}

bool Cancellable::Pending() const {
    return task_ && task_->work;
}

} // namespace engine
