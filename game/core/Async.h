// Coroutines for plain functions, without a scene object or a handle:
//
//     Async::Task Step(Ref<AudioSource> source) {
//         source->Play();
//         co_await Async::WaitforSeconds(0.4f);
//         …
//     }
//
// They resume in the root object's update, before it raises `OnGameUpdate`. They can't be stopped from
// outside: use a Routine for work that belongs to an object.
#pragma once

#include <coroutine>
#include <functional>
#include <memory>

#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

class Async {
  public:
    struct Task {
        struct promise_type {
            Task get_return_object() { return {}; }
            std::suspend_never initial_suspend() noexcept { return {}; }
            std::suspend_never final_suspend() noexcept { return {}; }
            void return_void() {}
            void unhandled_exception(); // logs the error; only this function ends
        };
    };
    struct Wait {
        std::function<bool()> isComplete; // called once a frame
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> coroutine);
        void await_resume() const {}
    };

    static Wait WaitforSeconds(float seconds); // in game time
    static Wait WaitforSecondsRealTime(float seconds);
    static Wait WaitUntil(std::function<bool()> condition);
    static Wait WaitForEndOfFrame(); // resumes in the next frame
    template <Busy T>                // a web request, a load
    static Wait WaitForRequest(std::shared_ptr<T> request) {
        return WaitUntil([request = std::move(request)] { return !request->IsBusy(); });
    }

    static void Update();
};

} // namespace game
