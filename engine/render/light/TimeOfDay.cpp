#include "engine/render/light/TimeOfDay.h"

#include "engine/base/Log.h"
#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(TimeOfDay)

void TimeOfDay::OnEnabled() {
    Environment& environment = *Environment::Current();
    if (!environment.Use(place, light))
        Log::Error(object->Path() + ": the place has no light \"" + light + "\"");
    environment.shadowSize = shadowSize > 0 ? shadowSize : Environment().shadowSize;
    if (shadowSize > 0) environment.shadowCentre = shadowCentre;
}

} // namespace engine
