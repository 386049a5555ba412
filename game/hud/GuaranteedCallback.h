// A callback that the match waits for, and that must be called exactly once. If `Call` is never called, the
// destructor does it, so a routine that owns the callback also answers when it is stopped early.
//
//     Routine Banner(GuaranteedCallback onFinished) {
//         co_await RealSeconds(2.3f);
//         onFinished.Call();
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
    GuaranteedCallback(std::function<void()> callback) : callback_(std::move(callback)) {}
    GuaranteedCallback(GuaranteedCallback&& other) noexcept : callback_(other.Release()) {}
    GuaranteedCallback& operator=(GuaranteedCallback&& other) {
        GuaranteedCallback previous(std::exchange(callback_, other.Release()));
        return *this;
    }
    ~GuaranteedCallback() {
        if (Runtime::Exists()) Call();
    }

    void Call() {
        if (auto callback = Release()) Guarded("a callback of the match", nullptr, callback);
    }
    // Returns the callback without calling it.
    std::function<void()> Release() noexcept { return std::exchange(callback_, nullptr); }

  private:
    std::function<void()> callback_;
};

} // namespace game
