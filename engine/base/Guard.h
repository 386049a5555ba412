// Keeps an exception in a callback or handler from ending the game: it is logged, and the game goes on.
#pragma once

#include <string>
#include <utility>

namespace engine {

class Object;

// Logs the current exception. Call it inside a catch block. `workName` names the code that threw, `object` is
// the object for which it ran.
void LogCaught(const char* workName, const Object* object = nullptr);

// Runs `work`. Returns false if it threw an exception, which is logged.
template <class F>
bool Guarded(const char* workName, const Object* object, F&& work) {
    try {
        std::forward<F>(work)();
        return true;
    } catch (...) {
        LogCaught(workName, object);
        return false;
    }
}

} // namespace engine
