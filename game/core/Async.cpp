#include "game/core/Async.h"

#include <deque>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

namespace game {

namespace {
struct Pending {
    std::function<bool()> isComplete;
    std::coroutine_handle<> coroutine; // null once it has resumed
};
struct Waits {
    // A deque: elements stay in place when a resumed function adds its next wait.
    std::deque<Pending> pendingWaits;
    ~Waits() {
        for (Pending& wait : pendingWaits)
            if (wait.coroutine) wait.coroutine.destroy();
    }
};
Waits& CurrentWaits() {
    return Runtime::Current().Part<Waits>();
}
} // namespace

void Async::Task::promise_type::unhandled_exception() {
    LogCaught("an async function");
}

void Async::Wait::await_suspend(std::coroutine_handle<> coroutine) {
    CurrentWaits().pendingWaits.push_back({std::move(isComplete), coroutine});
}

Async::Wait Async::WaitforSeconds(float seconds) {
    return {[seconds]() mutable { return (seconds -= Time::dt) <= 0; }};
}

Async::Wait Async::WaitforSecondsRealTime(float seconds) {
    return {[seconds]() mutable { return (seconds -= Time::realDt) <= 0; }};
}

Async::Wait Async::WaitUntil(std::function<bool()> condition) {
    return {std::move(condition)};
}

Async::Wait Async::WaitForEndOfFrame() {
    return {[hasWaited = false]() mutable { return std::exchange(hasWaited, true); }};
}

// Returns whether the wait is over. If its condition throws, ends the waiting function: it would throw again
// in every frame.
static bool EvaluateCondition(Pending& wait) {
    try {
        return wait.isComplete();
    } catch (...) {
        LogCaught("the condition of an async function");
        std::exchange(wait.coroutine, nullptr).destroy();
        return false;
    }
}

void Async::Update() {
    std::deque<Pending>& waits = CurrentWaits().pendingWaits;
    // Includes the waits that are added during the loop.
    for (size_t i = 0; i < waits.size(); ++i)
        if (waits[i].coroutine && EvaluateCondition(waits[i]))
            std::exchange(waits[i].coroutine, nullptr).resume();
    std::erase_if(waits, [](const Pending& wait) { return !wait.coroutine; });
}

} // namespace game
