#include "engine/base/Guard.h"

#include <exception>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace engine {

void LogCaught(const char* what, const Object* who) {
    std::string place = who ? who->Label() + ": " : std::string();
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(place + "error in " + what + ": " + error.what());
    } catch (...) {
        Log::Error(place + "unknown error in " + what);
    }
}

} // namespace engine
