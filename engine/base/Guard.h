// An error that leaves a callback or handler ends only that one: it is logged, and the game goes on.
#pragma once

#include <string>
#include <utility>

namespace engine {

class Object;

// Logs the exception being handled, with what was running and for whom. Call it inside a catch block.
void LogCaught(const char* what, const Object* who = nullptr);

template <class F>
bool Guarded(const char* what, const Object* who, F&& work) {
    try {
        std::forward<F>(work)();
        return true;
    } catch (...) {
        LogCaught(what, who);
        return false;
    }
}

} // namespace engine
