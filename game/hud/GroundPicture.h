// The picture of a ground that fills the screen behind a hunt's panels.
#pragma once

#include <memory>

#include "engine/ui/Sprite.h"
#include "game/data/config/WorldTables.h"

namespace game {

// "UI/Pictures/scenes/" and the ground's `Pic`.
std::shared_ptr<engine::Sprite> PictureOf(const HuntingGround& ground);

} // namespace game
