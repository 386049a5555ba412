// Times of day, as used in the names of light maps.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(E_LightMapType, Day, NightFall, Night)

} // namespace game
