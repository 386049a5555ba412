#include "engine/base/Guard.h"

#include <exception>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace engine {

void LogCaught(const char* what, const Object* object) {
    std::string place = object ? object->Label() + ": " : std::string();
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(place + "error in " + what + ": " + error.what());
    } catch (...) {
        Log::Error(place + "unknown error in " + what);
    }
}

} // namespace engine
