#include "engine/base/Guard.h"

#include <exception>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace engine {

void LogCaught(const char* workName, const Object* object) {
    std::string messagePrefix = object ? object->Label() + ": " : std::string();
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Error(messagePrefix + "error in " + workName + ": " + error.what());
    } catch (...) {
        Log::Error(messagePrefix + "unknown error in " + workName);
    }
}

} // namespace engine
