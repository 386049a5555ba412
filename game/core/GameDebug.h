// The game's debug messages. They are written only if the setting "log" is "all"; otherwise, even `LogError`
// does nothing. Report errors that a released game should log through engine::Log.
#pragma once

#include <atomic>
#include <string>

#include "game/core/FormatText.h"

namespace game {

class GameDebug {
  public:
    static bool activeLog() { return active_; }
    static void ActiveLog(bool active) { active_ = active; }

    template <class T>
    static void Log(const T& value) {
        if (active_) Write(ToText(value));
    }
    template <class... T>
        requires(sizeof...(T) > 1)
    static void Log(const T&... values) {
        if (active_) Write(((ToText(values) + "   ") + ...));
    }
    template <class T>
    static void LogError(const T& value) {
        if (active_) WriteError(ToText(value));
    }

  private:
    static void Write(const std::string& line);
    static void WriteError(const std::string& line);
    static inline std::atomic<bool> active_ = false;
};

} // namespace game
