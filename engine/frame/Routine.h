// A coroutine that runs over many frames:
//
//     Routine Blink(Ref<Light> light) {
//         while (light) {
//             light->SetEnabled(!light->Enabled());
//             co_await Seconds(0.5f);
//         }
//     }
//     StartRoutine(this, Blink(light));
//
// `StartRoutine` runs it up to the first wait. A routine ends silently when the object that it was started on
// is hidden or destroyed. Pass what it needs as arguments, by value: the captures of a lambda are destroyed
// at the first wait.
#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class Component;
class SceneObject;
struct RoutineTask;

// ---- What a routine can wait for ----
struct NextFrame {};
struct EndOfFrame {}; // after this frame is drawn
struct Seconds {      // of scaled time
    explicit Seconds(float length) : seconds(length) {}
    float seconds;
};
struct RealSeconds {
    explicit RealSeconds(float length) : seconds(length) {}
    float seconds;
};
struct Until { // tested once per frame, starting with the next one
    explicit Until(std::function<bool()> test) : condition(std::move(test)) {}
    std::function<bool()> condition;
};
// Anything with a function `IsBusy()`, such as a load, a web request or a start-up step. The routine keeps a
// copy while it waits.
template <class T>
concept Busy = requires(const T& work) {
    { work.IsBusy() } -> std::convertible_to<bool>;
};

// Refers to a started routine. Another routine can `co_await` it, and resumes in the frame in which this one
// ends or is stopped. Stopping the waiting routine doesn't stop this one.
class RoutineHandle {
  public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineTask> task) : task_(std::move(task)) {}
    bool Running() const;
    explicit operator bool() const { return Running(); }
    void Stop(); // also stops the routines nested in it
    // If a wait, such as `Seconds`, ends during the pause, the routine resumes after the pause.
    void SetPaused(bool isPaused);

  private:
    friend class Routine;
    friend class Routines;
    std::shared_ptr<RoutineTask> task_;
};

class [[nodiscard]] Routine {
  public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    // For `co_await Other()`: the nested routine runs as a part of the one that waits for it.
    struct Nested {
        Handle innerRoutine;
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle outerRoutine) noexcept;
        void await_resume();
    };
    // For all other waits: suspends the coroutine until `Routines` resumes it.
    struct Pause {
        bool ready = false; // true = there is nothing to wait for
        bool await_ready() const noexcept { return ready; }
        void await_suspend(Handle coroutine) const noexcept;
        void await_resume() const noexcept {}
    };
    // At the end of a routine: resumes the one that waits for it, if it was nested.
    struct Finish {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle coroutine) noexcept;
        void await_resume() const noexcept {}
    };

    struct promise_type {
        RoutineTask* task = nullptr;
        Handle outerRoutine; // the routine that waits for this one; resumed at the end
        std::exception_ptr error;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        Finish final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        // Each stores what the routine waits for, so that `Routines` can resume it in time.
        Pause await_transform(NextFrame);
        Pause await_transform(EndOfFrame);
        Pause await_transform(Seconds wait);
        Pause await_transform(RealSeconds wait);
        Pause await_transform(Until wait);
        Pause await_transform(const RoutineHandle& awaitedRoutine);
        Nested await_transform(Routine&& innerRoutine) { return {innerRoutine.handle_}; }
        template <Busy T>
        Pause await_transform(T work) {
            return await_transform(Until([work = std::move(work)] { return !work.IsBusy(); }));
        }
        template <Busy T>
        Pause await_transform(std::shared_ptr<T> work) {
            return await_transform(Until([work = std::move(work)] { return !work || !work->IsBusy(); }));
        }
    };

    explicit Routine(Handle handle) : handle_(handle) {}
    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (handle_) handle_.destroy();
    }

  private:
    friend class Routines;
    Handle handle_;
};

// Runs all routines of a world.
class Routines {
  public:
    Routines();
    ~Routines();
    static Routines& Current();

    // If the host is null or inactive, logs an error and returns an empty handle. A routine without a host
    // (`StartFree`) runs until it ends or `Stop` is called.
    RoutineHandle Start(Ref<SceneObject> host, Routine routine);
    RoutineHandle StartFree(Routine routine);

    void RunDue();        // resumes routines that wait for a frame, a time or a condition
    void RunEndOfFrame(); // resumes routines that wait for the end of the frame

  private:
    friend class RoutineHandle;
    friend class Routine;
    RoutineHandle StartTask(std::shared_ptr<RoutineTask> task, Routine routine);
    void ResumeTask(const std::shared_ptr<RoutineTask>& task);
    void EndTask(const std::shared_ptr<RoutineTask>& task);
    void RunTasks(bool isEndOfFrame);
    void AddWaiter(const RoutineTask& waiter, const RoutineHandle& awaitedRoutine);

    std::vector<std::shared_ptr<RoutineTask>> tasks_;
};

RoutineHandle StartRoutine(Ref<SceneObject> host, Routine routine);
RoutineHandle StartRoutine(Component* host, Routine routine);

} // namespace engine
