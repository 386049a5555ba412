// One event of the bus: its name, its handlers, and the arguments with which it was last raised.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

// The name of an event together with the types of its arguments.
template <class... T>
struct EventName {
    const char* text;
    constexpr explicit EventName(const char* name) : text(name) {}
    operator std::string_view() const { return text; }
};

class GameEventBase {
  public:
    explicit GameEventBase(std::string_view id) : ID(id) {}
    virtual ~GameEventBase() = default;
    virtual void Clear() = 0;

    const std::string ID;
    bool isWait = false;     // the latest raise was a sticky one
    bool isDispatch = false; // it was raised at least once
};

template <class... T>
class GameEvent final : public GameEventBase {
  public:
    // Handlers take plain values by value, texts and lists by constant reference.
    template <class A>
    using Passed = std::conditional_t<std::is_trivially_copyable_v<A>, A, const A&>;
    using GameEventBase::GameEventBase;

    // Adds a handler. If the last raise was sticky, calls it at once. Registering a handler again moves it to
    // the end. It isn't called any more once its object is destroyed.
    template <class C, class B>
    void Register(C* owner, void (B::*method)(Passed<T>...)) {
        handlers_.Add(owner, method);
        if (isWait && isDispatch)
            std::apply([&](const T&... arguments) { (owner->*method)(arguments...); }, lastArguments_);
    }
    template <class C, class B>
    void Unregister(C* owner, void (B::*method)(Passed<T>...)) {
        handlers_.Remove(owner, method);
    }
    // For a handler that belongs to no object. Returns the ID for `Unregister`.
    int Register(std::function<void(Passed<T>...)> handler) {
        int id = handlers_.Add(handler);
        if (isWait && isDispatch) std::apply(handler, lastArguments_);
        return id;
    }
    void Unregister(int id) { handlers_.Remove(id); }
    void Clear() override { handlers_.Clear(); }

    // If a handler throws, the caller gets the exception.
    void Invoke(bool isSticky, const T&... arguments) {
        lastArguments_ = std::tie(arguments...);
        isWait = isSticky;
        isDispatch = true;
        handlers_.RaiseOrThrow(arguments...);
    }

  private:
    Event<Passed<T>...> handlers_;
    std::tuple<T...> lastArguments_;
};

} // namespace game
