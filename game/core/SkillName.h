// The player's skills, apart from shooting.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(SkillName, EagleEye = 1)

} // namespace game
