// The land in which a chest stands: chests of one kind look alike, but each ground fills them with more.
#pragma once

#include "engine/ui/Image.h"

namespace game {

struct HuntingChest;

void ShowLandOf(const HuntingChest& chest, engine::Ref<engine::Image> land);

} // namespace game
