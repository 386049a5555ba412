// The game's debug messages. They are written only if the setting "log" is "all"; otherwise, even `LogError`
// does nothing. Report errors that a released game should log through engine::Log.
#pragma once

#include <atomic>
#include <string>

#include "game/core/FormatText.h"

namespace game {

class GameDebug {
  public:
    static bool activeLog() { return isLogActive_; }
    static void ActiveLog(bool isActive) { isLogActive_ = isActive; }

    template <class T>
    static void Log(const T& value) {
        if (isLogActive_) WriteToLog(ToText(value));
    }
    template <class... T>
        requires(sizeof...(T) > 1)
    static void Log(const T&... values) {
        if (isLogActive_) WriteToLog(((ToText(values) + "   ") + ...));
    }
    template <class T>
    static void LogError(const T& value) {
        if (isLogActive_) WriteErrorToLog(ToText(value));
    }

  private:
    static void WriteToLog(const std::string& line);
    static void WriteErrorToLog(const std::string& line);
    static inline std::atomic<bool> isLogActive_ = false;
};

} // namespace game
