// The bus through which the parts of the game hear of each other without knowing each other. Events come into
// being when their name is first used and stay. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "game/core/GameEvent.h"

namespace game {

class EventCenter {
  public:
    // Null when the name is already bound to other argument types: a mistake in the program, and logged as
    // one.
    template <class... T>
    static GameEvent<T...>* GetEvent(EventName<T...> name) {
        std::unique_ptr<GameEventBase>& event = Slot(name);
        if (!event) event = std::make_unique<GameEvent<T...>>(name);
        auto* fitting = dynamic_cast<GameEvent<T...>*>(event.get());
        if (!fitting) LogClash(*event);
        return fitting;
    }

    template <class... T>
    static void Dispatch(EventName<T...> name, const std::type_identity_t<T>&... arguments) {
        if (auto* event = GetEvent(name)) event->Invoke(false, arguments...);
    }
    // Sticky: who registers later still hears it, until the next plain dispatch of the same event.
    template <class... T>
    static void WaitDispatch(EventName<T...> name, const std::type_identity_t<T>&... arguments) {
        if (auto* event = GetEvent(name)) event->Invoke(true, arguments...);
    }

    static void Clear(std::string_view name); // drops the handlers, not what was raised last

  private:
    static std::unique_ptr<GameEventBase>& Slot(std::string_view name);
    static void LogClash(const GameEventBase& event);
};

} // namespace game
