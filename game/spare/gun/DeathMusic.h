#pragma once

#include "engine/frame/Routine.h"

namespace game {

class HuntAITransform;

// Half a second after a deadly shot deer, bear and wolf are heard once more; others are silent.
engine::Routine WaitPlayDeathMusic(const HuntAITransform& view);

} // namespace game
