#include "engine/frame/Routine.h"

#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

struct RoutineTask {
    enum class Wait { Frame, EndOfFrame, Scaled, Real, Condition, OtherRoutine };

    std::unique_ptr<Routine> routine; // null once the routine has ended
    Routine::Handle innermostRoutine; // of the nested ones; it is resumed next
    bool isExecuting = false, isFinished = false, isStopping = false, isPaused = false;

    bool hasHost = false;
    Ref<SceneObject> host;
    uint32_t timesHiddenAtStart = 0;

    Wait wait = Wait::Frame;
    int64_t waitStartFrame = 0, waitStartPass = 0;
    double waitEndTime = 0;
    std::function<bool()> condition;
    std::vector<std::shared_ptr<RoutineTask>> waiters; // tasks that wait for this one

    bool IsHostGone() const { return hasHost && (!host || host->TimesHidden() != timesHiddenAtStart); }
    bool IsAlive() const { return routine && !isStopping && !IsHostGone(); }
};

namespace {
Routines* currentRoutines = nullptr;
// Counts the calls of `Routines::RunTasks`, so that a wait that begins in one call ends in a later one.
int64_t routinePass = 0;
} // namespace

// ---- The coroutine ----

void Routine::Pause::await_suspend(Handle coroutine) const noexcept {
    coroutine.promise().task->innermostRoutine = coroutine;
}

std::coroutine_handle<> Routine::Nested::await_suspend(Handle outerRoutine) noexcept {
    innerRoutine.promise().task = outerRoutine.promise().task;
    innerRoutine.promise().outerRoutine = outerRoutine;
    return innerRoutine;
}

void Routine::Nested::await_resume() {
    if (innerRoutine.promise().error) std::rethrow_exception(innerRoutine.promise().error);
}

std::coroutine_handle<> Routine::Finish::await_suspend(Handle coroutine) noexcept {
    if (coroutine.promise().outerRoutine) return coroutine.promise().outerRoutine;
    coroutine.promise().task->isFinished = true;
    return std::noop_coroutine();
}

static Routine::Pause BeginWait(RoutineTask& task, RoutineTask::Wait wait, double endTime = 0) {
    task.wait = wait;
    task.waitEndTime = endTime;
    task.waitStartFrame = Time::frame;
    task.waitStartPass = routinePass;
    return {};
}

Routine::Pause Routine::promise_type::await_transform(NextFrame) {
    return BeginWait(*task, RoutineTask::Wait::Frame);
}
Routine::Pause Routine::promise_type::await_transform(EndOfFrame) {
    return BeginWait(*task, RoutineTask::Wait::EndOfFrame);
}
Routine::Pause Routine::promise_type::await_transform(Seconds wait) {
    return BeginWait(*task, RoutineTask::Wait::Scaled, Time::time + wait.seconds - Time::kSlack);
}
Routine::Pause Routine::promise_type::await_transform(RealSeconds wait) {
    return BeginWait(*task, RoutineTask::Wait::Real, Time::realTime + wait.seconds - Time::kSlack);
}
Routine::Pause Routine::promise_type::await_transform(Until wait) {
    task->condition = std::move(wait.condition);
    return BeginWait(*task, RoutineTask::Wait::Condition);
}
Routine::Pause Routine::promise_type::await_transform(const RoutineHandle& awaitedRoutine) {
    if (!awaitedRoutine.Running()) return {true};
    Routines::Current().AddWaiter(*task, awaitedRoutine);
    return BeginWait(*task, RoutineTask::Wait::OtherRoutine);
}

// ---- Running them ----

Routines::Routines() {
    currentRoutines = this;
}

Routines::~Routines() {
    std::vector<std::shared_ptr<RoutineTask>> tasks = std::move(tasks_);
    for (const auto& task : tasks) {
        task->waiters.clear();
        task->routine.reset();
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
    task->hasHost = true;
    task->host = host;
    task->timesHiddenAtStart = host->TimesHidden();
    return StartTask(std::move(task), std::move(routine));
}

RoutineHandle Routines::StartFree(Routine routine) {
    return StartTask(std::make_shared<RoutineTask>(), std::move(routine));
}

RoutineHandle Routines::StartTask(std::shared_ptr<RoutineTask> task, Routine routine) {
    task->routine = std::make_unique<Routine>(std::move(routine));
    task->innermostRoutine = task->routine->handle_;
    task->innermostRoutine.promise().task = task.get();
    tasks_.push_back(task);
    ResumeTask(task);
    return RoutineHandle(task);
}

void Routines::ResumeTask(const std::shared_ptr<RoutineTask>& task) {
    task->isExecuting = true;
    task->condition = nullptr;
    task->innermostRoutine.resume();
    task->isExecuting = false;
    if (task->isFinished || task->isStopping) EndTask(task);
}

void Routines::EndTask(const std::shared_ptr<RoutineTask>& task) {
    if (!task->routine) return;
    if (task->isExecuting) { // called from inside the routine: it ends at its next wait
        task->isStopping = true;
        return;
    }
    std::exception_ptr error = task->isFinished ? task->routine->handle_.promise().error : nullptr;
    std::unique_ptr<Routine> endedRoutine = std::move(task->routine);
    endedRoutine.reset();
    task->condition = nullptr;
    if (error) Guarded("a routine", task->host.Get(), [&] { std::rethrow_exception(error); });
    std::vector<std::shared_ptr<RoutineTask>> waiters = std::move(task->waiters);
    for (const auto& waiter : waiters)
        if (waiter->routine && !waiter->isExecuting && waiter->wait == RoutineTask::Wait::OtherRoutine) {
            if (waiter->IsHostGone())
                EndTask(waiter);
            else if (waiter->isPaused)
                waiter->wait = RoutineTask::Wait::Frame; // the waiter resumes after its pause
            else
                ResumeTask(waiter);
        }
}

void Routines::AddWaiter(const RoutineTask& waiter, const RoutineHandle& awaitedRoutine) {
    for (const auto& task : tasks_)
        if (task.get() == &waiter) awaitedRoutine.task_->waiters.push_back(task);
}

void Routines::RunDue() {
    RunTasks(false);
}
void Routines::RunEndOfFrame() {
    RunTasks(true);
}

void Routines::RunTasks(bool isEndOfFrame) {
    using Wait = RoutineTask::Wait;
    ++routinePass;
    for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
        std::shared_ptr<RoutineTask> task = tasks_[i];
        if (!task->routine || task->isExecuting) continue;
        if (task->IsHostGone()) {
            EndTask(task);
            continue;
        }
        if (task->isPaused) continue;
        bool isDue = false;
        if (isEndOfFrame) {
            isDue = task->wait == Wait::EndOfFrame && task->waitStartPass < routinePass;
        } else if (task->waitStartFrame < Time::frame) {
            switch (task->wait) {
            case Wait::Frame: isDue = true; break;
            case Wait::Scaled: isDue = Time::time >= task->waitEndTime; break;
            case Wait::Real: isDue = Time::realTime >= task->waitEndTime; break;
            case Wait::Condition:
                task->isExecuting = true; // the condition may stop the routine that waits for it
                if (!Guarded("a routine's condition", task->host.Get(), [&] { isDue = task->condition(); }))
                    task->isStopping = true;
                task->isExecuting = false;
                if (task->isStopping) EndTask(task);
                break;
            case Wait::EndOfFrame:
            case Wait::OtherRoutine: break;
            }
        }
        if (isDue && task->routine) ResumeTask(task);
    }
    std::erase_if(tasks_, [](const auto& task) { return !task->routine; });
}

bool RoutineHandle::Running() const {
    return task_ && task_->IsAlive();
}

void RoutineHandle::Stop() {
    if (task_ && task_->routine) Routines::Current().EndTask(task_);
}

void RoutineHandle::SetPaused(bool isPaused) {
    if (task_) task_->isPaused = isPaused;
}

RoutineHandle StartRoutine(Ref<SceneObject> host, Routine routine) {
    return Routines::Current().Start(host, std::move(routine));
}

RoutineHandle StartRoutine(Component* host, Routine routine) {
    return Routines::Current().Start(host->object, std::move(routine));
}

} // namespace engine
