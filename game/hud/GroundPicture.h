// The full-screen picture of a ground, shown behind the panels of a hunt.
#pragma once

#include <memory>

#include "engine/ui/Sprite.h"
#include "game/core/Common.h"
#include "game/data/config/WorldTables.h"

namespace game {

// Loads "UI/Pictures/scenes/<Pic>", where `Pic` is the ground's column.
std::shared_ptr<Sprite> PictureOf(const HuntingGround& ground);

} // namespace game
