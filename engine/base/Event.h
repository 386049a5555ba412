// A list of handlers, called as it stood when that began: a handler may leave or join meanwhile.
#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/base/Ref.h"

namespace engine {

class Component;
struct Method;

// A handler that a template names: copied with the control, and aimed at the copy.
struct EventBinding {
    Ref<Component> owner;
    const Method* method;
    std::shared_ptr<const void> constant;
};

template <class... Args>
class Event {
  public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    std::vector<EventBinding> authored;

    // A copied control starts with no handlers of its own; only the authored ones are joined anew.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    // Returns an id for `Remove`.
    int Add(Handler handler) { return Append({.call = std::move(handler)}); }

    // Listed once however often it is added, and moved to the end. A destroyed owner hears nothing more.
    template <class C, class B>
        requires std::derived_from<C, B>
    int Add(C* owner, void (B::*method)(Args...)) {
        Remove(owner, method);
        Entry entry{.call = [owner, method](Args... args) { (owner->*method)(std::forward<Args>(args)...); },
                    .owner = owner,
                    .method = Key(method)};
        if constexpr (std::derived_from<C, Object>) {
            entry.life = Ref<const Object>(owner);
            entry.mortal = true;
        }
        return Append(std::move(entry));
    }

    void Remove(int id) {
        Change([id](const Entry& entry) { return entry.id == id; });
    }
    template <class C, class B>
        requires std::derived_from<C, B>
    void Remove(C* owner, void (B::*method)(Args...)) {
        Change([owner, key = Key(method)](const Entry& entry) {
            return entry.owner == owner && entry.method == key;
        });
    }
    void Clear() { entries_ = nullptr; }
    bool Empty() const { return !entries_ || entries_->empty(); }

    // An error in one handler is logged and the next one is called.
    void Raise(Args... args) const {
        Deliver([&](const Entry& entry) {
            Guarded("an event handler", entry.mortal ? entry.life.Get() : nullptr,
                    [&] { entry.call(args...); });
        });
    }
    // The same for what comes in every frame: an error that lasts is logged when it begins.
    void RaiseSteadily(Args... args) const {
        Deliver([&](const Entry& entry) {
            try {
                entry.call(args...);
                entry.fails = false;
            } catch (...) {
                if (!std::exchange(entry.fails, true))
                    LogCaught("an event handler", entry.mortal ? entry.life.Get() : nullptr);
            }
        });
    }
    // An error in a handler leaves at once and costs the handlers behind it this delivery.
    void RaiseOrThrow(Args... args) const {
        Deliver([&](const Entry& entry) { entry.call(args...); });
    }

  private:
    using MethodKey = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Entry {
        Handler call;
        const void* owner = nullptr;
        MethodKey method{};
        Ref<const Object> life;
        bool mortal = false;
        int id = 0;
        mutable bool fails = false; // it did so when it was called last
    };
    using List = std::vector<Entry>;

    template <class M>
    static MethodKey Key(M method) {
        static_assert(sizeof(method) <= sizeof(MethodKey));
        MethodKey key{};
        std::memcpy(key.data(), &method, sizeof(method));
        return key;
    }

    int Append(Entry entry) {
        auto list = entries_ ? std::make_shared<List>(*entries_) : std::make_shared<List>();
        std::erase_if(*list, [](const Entry& old) { return old.mortal && !old.life; });
        entry.id = ++lastId_;
        list->push_back(std::move(entry));
        entries_ = std::move(list);
        return lastId_;
    }
    template <class P>
    void Change(P&& leaves) {
        if (!entries_) return;
        auto list = std::make_shared<List>(*entries_);
        if (std::erase_if(*list, leaves)) entries_ = std::move(list);
    }
    template <class F>
    void Deliver(F&& call) const {
        std::shared_ptr<const List> standing = entries_;
        if (!standing) return;
        for (const Entry& entry : *standing)
            if (!entry.mortal || entry.life) call(entry);
    }

    std::shared_ptr<const List> entries_;
    int lastId_ = 0;
};

} // namespace engine
