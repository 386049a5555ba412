// A callback that the match waits for, and that must be called exactly once. If `Call` is never called, the
// destructor does it, so a routine that owns the callback also answers when it is stopped early.
//
//     Routine Banner(GuaranteedCallback done) {
//         co_await RealSeconds(2.3f);
//         done.Call();
//     }
#pragma once

#include <functional>
#include <utility>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "game/core/Common.h"

namespace game {

class GuaranteedCallback {
  public:
    GuaranteedCallback() = default;
    GuaranteedCallback(std::function<void()> call) : call_(std::move(call)) {}
    GuaranteedCallback(GuaranteedCallback&& other) noexcept : call_(other.Release()) {}
    GuaranteedCallback& operator=(GuaranteedCallback&& other) {
        GuaranteedCallback last(std::exchange(call_, other.Release()));
        return *this;
    }
    ~GuaranteedCallback() {
        if (Runtime::Exists()) Call();
    }

    void Call() {
        if (auto call = Release()) Guarded("a callback of the match", nullptr, call);
    }
    // Returns the callback without calling it.
    std::function<void()> Release() noexcept { return std::exchange(call_, nullptr); }

  private:
    std::function<void()> call_;
};

} // namespace game
