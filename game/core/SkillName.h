// What the player can do beside shooting.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(SkillName, EagleEye = 1)

} // namespace game
