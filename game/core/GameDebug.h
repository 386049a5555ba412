// The game's debug messages. They are written only if the setting "log" is "all"; otherwise, even `LogError`
// does nothing. Report errors that a released game should log through engine::Log.
#pragma once

#include <atomic>
#include <string>

#include "game/core/FormatText.h"

namespace game {

class GameDebug {
  public:
    static bool activeLog() { return isActive_; }
    static void ActiveLog(bool isActive) { isActive_ = isActive; }

    template <class T>
    static void Log(const T& value) {
        if (isActive_) Write(ToText(value));
    }
    template <class... T>
        requires(sizeof...(T) > 1)
    static void Log(const T&... values) {
        if (isActive_) Write(((ToText(values) + "   ") + ...));
    }
    template <class T>
    static void LogError(const T& value) {
        if (isActive_) WriteError(ToText(value));
    }

  private:
    static void Write(const std::string& line);
    static void WriteError(const std::string& line);
    static inline std::atomic<bool> isActive_ = false;
};

} // namespace game
