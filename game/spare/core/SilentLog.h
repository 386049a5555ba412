// What pools and their timers tell: nobody hears it. Turn it into game::GameDebug to look for a fault there.
#pragma once

#include <string>

#include "engine/reflect/Type.h"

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
        return engine::ReadableName(typeid(T).name()) + " --->>";
    }
};

} // namespace game::GameUtils
