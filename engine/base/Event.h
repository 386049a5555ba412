// A list of handlers. Handlers may be added and removed while the event is raised. That takes effect when it
// is raised again.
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

// A handler that is named in a template. A copy of the template gets its own binding to the copied `owner`.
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

    // Copying an event copies no handlers. When a component is copied, `World` binds the `authored` handlers
    // again.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    // Returns an id for `Remove`.
    int Add(Handler handler) { return AppendHandler({.handler = std::move(handler)}); }

    // Adding the same method again only moves it to the end. If `owner` is an `Object`, it may be destroyed
    // without removing the handler.
    template <class C, class B>
        requires std::derived_from<C, B>
    int Add(C* owner, void (B::*method)(Args...)) {
        Remove(owner, method);
        Entry entry{
            .handler = [owner, method](Args... args) { (owner->*method)(std::forward<Args>(args)...); },
            .owner = owner,
            .method = KeyOf(method)};
        if constexpr (std::derived_from<C, Object>) {
            entry.ownerObject = Ref<const Object>(owner);
            entry.ownerIsObject = true;
        }
        return AppendHandler(std::move(entry));
    }

    void Remove(int id) {
        RemoveHandlersIf([id](const Entry& entry) { return entry.id == id; });
    }
    template <class C, class B>
        requires std::derived_from<C, B>
    void Remove(C* owner, void (B::*method)(Args...)) {
        RemoveHandlersIf([owner, key = KeyOf(method)](const Entry& entry) {
            return entry.owner == owner && entry.method == key;
        });
    }
    void Clear() { handlers_ = nullptr; }
    bool Empty() const { return !handlers_ || handlers_->empty(); }

    // Calls all handlers. If one throws, the error is logged and the next one is called.
    void Raise(Args... args) const {
        ForEachHandler([&](const Entry& entry) {
            Guarded("an event handler", entry.ownerIsObject ? entry.ownerObject.Get() : nullptr,
                    [&] { entry.handler(args...); });
        });
    }
    // Like `Raise`, for events of every frame: a handler that keeps throwing is logged only the first time.
    void RaiseEveryFrame(Args... args) const {
        ForEachHandler([&](const Entry& entry) {
            try {
                entry.handler(args...);
                entry.isFailing = false;
            } catch (...) {
                if (!std::exchange(entry.isFailing, true))
                    LogCaught("an event handler", entry.ownerIsObject ? entry.ownerObject.Get() : nullptr);
            }
        });
    }
    // Like `Raise`, but passes an exception on to the caller. The remaining handlers aren't called then.
    void RaiseOrThrow(Args... args) const {
        ForEachHandler([&](const Entry& entry) { entry.handler(args...); });
    }

  private:
    using MethodKey = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Entry {
        Handler handler;
        const void* owner = nullptr;
        MethodKey method{};
        Ref<const Object> ownerObject;
        bool ownerIsObject = false;
        int id = 0;
        mutable bool isFailing = false; // its last call by `RaiseEveryFrame` threw
    };
    using List = std::vector<Entry>;

    template <class M>
    static MethodKey KeyOf(M method) {
        static_assert(sizeof(method) <= sizeof(MethodKey));
        MethodKey key{};
        std::memcpy(key.data(), &method, sizeof(method));
        return key;
    }

    int AppendHandler(Entry entry) {
        auto newHandlers = handlers_ ? std::make_shared<List>(*handlers_) : std::make_shared<List>();
        std::erase_if(*newHandlers,
                      [](const Entry& oldEntry) { return oldEntry.ownerIsObject && !oldEntry.ownerObject; });
        entry.id = ++lastId_;
        newHandlers->push_back(std::move(entry));
        handlers_ = std::move(newHandlers);
        return lastId_;
    }
    template <class P>
    void RemoveHandlersIf(P&& mustRemove) {
        if (!handlers_) return;
        auto newHandlers = std::make_shared<List>(*handlers_);
        if (std::erase_if(*newHandlers, mustRemove)) handlers_ = std::move(newHandlers);
    }
    template <class F>
    void ForEachHandler(F&& visit) const {
        std::shared_ptr<const List> handlers = handlers_;
        if (!handlers) return;
        for (const Entry& entry : *handlers)
            if (!entry.ownerIsObject || entry.ownerObject) visit(entry);
    }

    std::shared_ptr<const List> handlers_;
    int lastId_ = 0;
};

} // namespace engine
