// A value that notifies listeners of changes. `Watch` also passes them the current value at once:
//
//     rifle->currentBulletCount.Watch(this, &BulletCard::ShowCount);
#pragma once

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

template <class T>
class Watched {
  public:
    Watched(T value = {}) : value_(value) {}
    Watched& operator=(T value) {
        if (value == value_) return *this;
        value_ = value;
        onChanged_.Raise(value);
        return *this;
    }
    operator T() const { return value_; }

    // The listener is removed when `owner` is destroyed.
    template <class C, class B>
    void Watch(C* owner, void (B::*method)(T)) {
        onChanged_.Add(owner, method);
        (owner->*method)(value_);
    }
    template <class C, class B>
    void Unwatch(C* owner, void (B::*method)(T)) {
        onChanged_.Remove(owner, method);
    }

  private:
    T value_;
    Event<T> onChanged_;
};

} // namespace game
