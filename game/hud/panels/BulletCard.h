// Fills the HUD's card about a type of bullet, which has a slot for each bullet in the magazine.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HunterBullet;

struct BulletCard {
    Ref<Text> name, count, penetrate, damageAdd, scoreAdd;
    // Pictures of the bullets that are left. The parent of each is a paler picture, which stays when the
    // bullet is fired.
    const std::vector<Ref<Image>>& slots;

    void Fill(const HunterBullet& bullet) const;
};

} // namespace game
