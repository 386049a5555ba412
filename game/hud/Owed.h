// A callback that the match waits for, and that must be called exactly once. The destructor calls it if
// nobody else has. So a routine that owns the callback also answers if it is stopped early.
//
//     Routine Banner(Owed done) {
//         co_await RealSeconds(2.3f);
//         done.Give();
//     }
#pragma once

#include <functional>
#include <utility>

#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "game/core/Common.h"

namespace game {

class Owed {
  public:
    Owed() = default;
    Owed(std::function<void()> call) : call_(std::move(call)) {}
    Owed(Owed&& other) noexcept : call_(other.Forget()) {}
    Owed& operator=(Owed&& other) {
        Owed last(std::exchange(call_, other.Forget()));
        return *this;
    }
    ~Owed() {
        if (engine::Runtime::Exists()) Give();
    }

    void Give() {
        if (auto call = Forget()) engine::Guarded("what the match waits for", nullptr, call);
    }
    // Returns the callback without calling it.
    std::function<void()> Forget() noexcept { return std::exchange(call_, nullptr); }

  private:
    std::function<void()> call_;
};

} // namespace game
