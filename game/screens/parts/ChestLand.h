// Shows the ground that a chest comes from. Chests of one kind look alike, but those of later grounds contain
// more.
#pragma once

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

struct HuntingChest;

void ShowLandOf(const HuntingChest& chest, Ref<Image> landImage);

} // namespace game
