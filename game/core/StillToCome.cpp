#include "game/core/StillToCome.h"

#include <set>
#include <string>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"

namespace game {

void StillToCome(const std::source_location& where) {
    struct Told {
        std::set<std::string> calls;
    };
    const std::string call = where.function_name();
    if (engine::Runtime::Current().Part<Told>().calls.insert(call).second)
        engine::Log::Error("isn't built yet: " + call);
}

} // namespace game
