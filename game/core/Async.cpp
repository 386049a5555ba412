#include "game/core/Async.h"

#include <deque>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

namespace game {

namespace {
struct Pending {
    std::function<bool()> isComplete;
    std::coroutine_handle<> waiting; // null once it has resumed
};
struct Waits {
    std::deque<Pending> all; // a deque: elements stay in place when a resumed function adds its next wait
    ~Waits() {
        for (Pending& wait : all)
            if (wait.waiting) wait.waiting.destroy();
    }
};
Waits& TheWaits() {
    return Runtime::Current().Part<Waits>();
}
} // namespace

void Async::Task::promise_type::unhandled_exception() {
    LogCaught("an async function");
}

void Async::Wait::await_suspend(std::coroutine_handle<> waiting) {
    TheWaits().all.push_back({std::move(isComplete), waiting});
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
    return {[seen = false]() mutable { return std::exchange(seen, true); }};
}

// Returns whether the wait is over. If its condition throws, ends the waiting function: it would throw again
// in every frame.
static bool IsComplete(Pending& wait) {
    try {
        return wait.isComplete();
    } catch (...) {
        LogCaught("the condition of an async function");
        std::exchange(wait.waiting, nullptr).destroy();
        return false;
    }
}

void Async::Update() {
    std::deque<Pending>& all = TheWaits().all;
    // Includes the waits that are added during the loop.
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i].waiting && IsComplete(all[i])) std::exchange(all[i].waiting, nullptr).resume();
    std::erase_if(all, [](const Pending& wait) { return !wait.waiting; });
}

} // namespace game
