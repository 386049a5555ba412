// The event bus, through which modules inform each other without depending on each other. An event is created
// when its name is first used, and then stays. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "game/core/GameEvent.h"

namespace game {

class EventCenter {
  public:
    // Returns null and logs an error if the name is already used with other argument types.
    template <class... T>
    static GameEvent<T...>* GetEvent(EventName<T...> name) {
        std::unique_ptr<GameEventBase>& event = EventSlot(name);
        if (!event) event = std::make_unique<GameEvent<T...>>(name);
        auto* typedEvent = dynamic_cast<GameEvent<T...>*>(event.get());
        if (!typedEvent) LogTypeClash(*event);
        return typedEvent;
    }

    template <class... T>
    static void Dispatch(EventName<T...> name, const std::type_identity_t<T>&... arguments) {
        if (auto* event = GetEvent(name)) event->Invoke(false, arguments...);
    }
    // Sticky: handlers that register later are called, too, until the next plain `Dispatch` of the same
    // event.
    template <class... T>
    static void WaitDispatch(EventName<T...> name, const std::type_identity_t<T>&... arguments) {
        if (auto* event = GetEvent(name)) event->Invoke(true, arguments...);
    }

    static void Clear(std::string_view name); // removes the handlers, but keeps the last arguments

  private:
    static std::unique_ptr<GameEventBase>& EventSlot(std::string_view name);
    static void LogTypeClash(const GameEventBase& event);
};

} // namespace game
