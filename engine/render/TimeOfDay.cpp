#include "engine/render/TimeOfDay.h"

#include "engine/base/Log.h"
#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(TimeOfDay)

void TimeOfDay::OnEnabled() {
    if (!Environment::Current()->Use(place, light))
        Log::Error(object->Path() + ": the place has no light \"" + light + "\"");
}

} // namespace engine
