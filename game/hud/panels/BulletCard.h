// What the hunt tells of a kind of bullets, with a slot for each that the rifle takes.
#pragma once

#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HunterBullet;

struct BulletCard {
    Ref<Text> name, count, penetrate, damageAdd, scoreAdd;
    const std::vector<Ref<Image>>& slots; // each lies in its frame

    void Fill(const HunterBullet& kind) const;
};

} // namespace game
