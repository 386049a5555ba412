// Discards the log messages of the pools and their timers. To debug those, replace it with game::GameDebug.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game::GameUtils {

class GameDebug {
  public:
    template <class... T>
    static void Log(const T&...) {}
    template <class... T>
    static void LogError(const T&...) {}
    template <class... T>
    static void LogFormat(const T&...) {}
    template <class... T>
    static void LogErrorFormat(const T&...) {}
    template <class T>
    static std::string ClassName() {
        return ReadableName(typeid(T).name()) + " --->>";
    }
};

} // namespace game::GameUtils
