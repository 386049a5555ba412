// The hours for which light maps are named.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(E_LightMapType, Day, NightFall, Night)

} // namespace game
