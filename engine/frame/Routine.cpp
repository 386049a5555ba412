#include "engine/frame/Routine.h"

#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

struct RoutineTask {
    enum class Wait { Frame, EndOfFrame, Scaled, Real, Condition, Other };

    std::unique_ptr<Routine> body; // null once the routine has ended
    Routine::Handle waiting;       // the innermost nested routine, which is resumed next
    bool running = false, finished = false, stopping = false, paused = false;

    bool hosted = false;
    Ref<SceneObject> host;
    uint32_t timesHidden = 0;

    Wait wait = Wait::Frame;
    int64_t sinceFrame = 0, sincePass = 0;
    double until = 0;
    std::function<bool()> condition;
    std::vector<std::shared_ptr<RoutineTask>> waiters; // tasks that wait for this one

    bool HostGone() const { return hosted && (!host || host->TimesHidden() != timesHidden); }
    bool IsAlive() const { return body && !stopping && !HostGone(); }
};

namespace {
Routines* currentRoutines = nullptr;
// Counts the calls of `Routines::Run`, so that a wait that begins in one call ends in a later one.
int64_t pass = 0;
} // namespace

// ---- The coroutine ----

void Routine::Pause::await_suspend(Handle waiting) const noexcept {
    waiting.promise().task->waiting = waiting;
}

std::coroutine_handle<> Routine::Nested::await_suspend(Handle outer) noexcept {
    inner.promise().task = outer.promise().task;
    inner.promise().outer = outer;
    return inner;
}

void Routine::Nested::await_resume() {
    if (inner.promise().error) std::rethrow_exception(inner.promise().error);
}

std::coroutine_handle<> Routine::Finish::await_suspend(Handle ended) noexcept {
    if (ended.promise().outer) return ended.promise().outer;
    ended.promise().task->finished = true;
    return std::noop_coroutine();
}

static Routine::Pause WaitFor(RoutineTask& task, RoutineTask::Wait wait, double until = 0) {
    task.wait = wait;
    task.until = until;
    task.sinceFrame = Time::frame;
    task.sincePass = pass;
    return {};
}

Routine::Pause Routine::promise_type::await_transform(NextFrame) {
    return WaitFor(*task, RoutineTask::Wait::Frame);
}
Routine::Pause Routine::promise_type::await_transform(EndOfFrame) {
    return WaitFor(*task, RoutineTask::Wait::EndOfFrame);
}
Routine::Pause Routine::promise_type::await_transform(Seconds wait) {
    return WaitFor(*task, RoutineTask::Wait::Scaled, Time::time + wait.seconds - Time::kSlack);
}
Routine::Pause Routine::promise_type::await_transform(RealSeconds wait) {
    return WaitFor(*task, RoutineTask::Wait::Real, Time::realTime + wait.seconds - Time::kSlack);
}
Routine::Pause Routine::promise_type::await_transform(Until wait) {
    task->condition = std::move(wait.condition);
    return WaitFor(*task, RoutineTask::Wait::Condition);
}
Routine::Pause Routine::promise_type::await_transform(const RoutineHandle& other) {
    if (!other.Running()) return {true};
    Routines::Current().AddWaiter(*task, other);
    return WaitFor(*task, RoutineTask::Wait::Other);
}

// ---- Running them ----

Routines::Routines() {
    currentRoutines = this;
}

Routines::~Routines() {
    std::vector<std::shared_ptr<RoutineTask>> tasks = std::move(tasks_);
    for (const auto& task : tasks) {
        task->waiters.clear();
        task->body.reset();
    }
    currentRoutines = nullptr;
}

Routines& Routines::Current() {
    if (!currentRoutines) throw std::logic_error("there is no runtime for routines");
    return *currentRoutines;
}

RoutineHandle Routines::Start(Ref<SceneObject> host, Routine routine) {
    if (!host || !host->ActiveInScene()) {
        Log::Error("a routine can't start on " + (host ? host->Path() + ", which is not active" : "nothing"));
        return {};
    }
    auto task = std::make_shared<RoutineTask>();
    task->hosted = true;
    task->host = host;
    task->timesHidden = host->TimesHidden();
    return Begin(std::move(task), std::move(routine));
}

RoutineHandle Routines::StartFree(Routine routine) {
    return Begin(std::make_shared<RoutineTask>(), std::move(routine));
}

RoutineHandle Routines::Begin(std::shared_ptr<RoutineTask> task, Routine routine) {
    task->body = std::make_unique<Routine>(std::move(routine));
    task->waiting = task->body->handle_;
    task->waiting.promise().task = task.get();
    tasks_.push_back(task);
    Resume(task);
    return RoutineHandle(task);
}

void Routines::Resume(const std::shared_ptr<RoutineTask>& task) {
    task->running = true;
    task->condition = nullptr;
    task->waiting.resume();
    task->running = false;
    if (task->finished || task->stopping) End(task);
}

void Routines::End(const std::shared_ptr<RoutineTask>& task) {
    if (!task->body) return;
    if (task->running) { // called from inside the routine: it ends at its next wait
        task->stopping = true;
        return;
    }
    std::exception_ptr error = task->finished ? task->body->handle_.promise().error : nullptr;
    std::unique_ptr<Routine> body = std::move(task->body);
    body.reset();
    task->condition = nullptr;
    if (error) Guarded("a routine", task->host.Get(), [&] { std::rethrow_exception(error); });
    std::vector<std::shared_ptr<RoutineTask>> waiters = std::move(task->waiters);
    for (const auto& waiter : waiters)
        if (waiter->body && !waiter->running && waiter->wait == RoutineTask::Wait::Other) {
            if (waiter->HostGone())
                End(waiter);
            else if (waiter->paused)
                waiter->wait = RoutineTask::Wait::Frame; // the waiter resumes after its pause
            else
                Resume(waiter);
        }
}

void Routines::AddWaiter(const RoutineTask& task, const RoutineHandle& other) {
    for (const auto& each : tasks_)
        if (each.get() == &task) other.task_->waiters.push_back(each);
}

void Routines::RunDue() {
    Run(false);
}
void Routines::RunEndOfFrame() {
    Run(true);
}

void Routines::Run(bool endOfFrame) {
    using Wait = RoutineTask::Wait;
    ++pass;
    for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
        std::shared_ptr<RoutineTask> task = tasks_[i];
        if (!task->body || task->running) continue;
        if (task->HostGone()) {
            End(task);
            continue;
        }
        if (task->paused) continue;
        bool due = false;
        if (endOfFrame) {
            due = task->wait == Wait::EndOfFrame && task->sincePass < pass;
        } else if (task->sinceFrame < Time::frame) {
            switch (task->wait) {
            case Wait::Frame: due = true; break;
            case Wait::Scaled: due = Time::time >= task->until; break;
            case Wait::Real: due = Time::realTime >= task->until; break;
            case Wait::Condition:
                task->running = true; // the condition may stop the routine that waits for it
                if (!Guarded("a routine's condition", task->host.Get(), [&] { due = task->condition(); }))
                    task->stopping = true;
                task->running = false;
                if (task->stopping) End(task);
                break;
            case Wait::EndOfFrame:
            case Wait::Other: break;
            }
        }
        if (due && task->body) Resume(task);
    }
    std::erase_if(tasks_, [](const auto& task) { return !task->body; });
}

bool RoutineHandle::Running() const {
    return task_ && task_->IsAlive();
}

void RoutineHandle::Stop() {
    if (task_ && task_->body) Routines::Current().End(task_);
}

void RoutineHandle::SetPaused(bool paused) {
    if (task_) task_->paused = paused;
}

RoutineHandle StartRoutine(Ref<SceneObject> host, Routine routine) {
    return Routines::Current().Start(host, std::move(routine));
}

RoutineHandle StartRoutine(Component* host, Routine routine) {
    return Routines::Current().Start(host->object, std::move(routine));
}

} // namespace engine
