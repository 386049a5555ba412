#include "engine/render/light/TimeOfDay.h"

#include "engine/base/Log.h"
#include "engine/render/Environment.h"

namespace engine {

REGISTER_COMPONENT(TimeOfDay)

void TimeOfDay::OnEnabled() {
    Environment& air = *Environment::Current();
    if (!air.Use(place, light)) Log::Error(object->Path() + ": the place has no light \"" + light + "\"");
    air.shadowSize = shadowSize > 0 ? shadowSize : Environment().shadowSize;
    if (shadowSize > 0) air.shadowCentre = shadowCentre;
}

} // namespace engine
