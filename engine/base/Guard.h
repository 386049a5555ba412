// Keeps an exception in a callback or handler from ending the game: it is logged, and the game goes on.
#pragma once

#include <string>
#include <utility>

namespace engine {

class Object;

// Logs the current exception. Call it inside a catch block. `what` names the code that threw, `object` is
// the object for which it ran.
void LogCaught(const char* what, const Object* object = nullptr);

// Runs `work`. Returns false if it threw an exception, which is logged.
template <class F>
bool Guarded(const char* what, const Object* object, F&& work) {
    try {
        std::forward<F>(work)();
        return true;
    } catch (...) {
        LogCaught(what, object);
        return false;
    }
}

} // namespace engine
