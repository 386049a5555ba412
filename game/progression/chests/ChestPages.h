// What the windows of chests are opened with.
#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "game/core/Common.h"
#include "game/progression/chests/HuntingChestSystem.h"

namespace game {

class GoodsItemBase;
class PurchaseItem;

// What is inside, how long it takes, what it costs.
struct ChestPage {
    int chest = 0;
    bool isOpening = false; // its lock is being worked at
    int slot = 0;
    bool isAnotherOpening = false;
    bool isOnlyLookedAt = false;
    PurchaseItem* good = nullptr; // it is sold,
    Ref<GoodsItemBase> seller;    // on that card
};

// It opens, and card after card comes out.
struct ChestOpening {
    int slot = -1; // none
    int chest = 0;
    HuntingChestSystem::Rewards rewards = {};
    std::string openedBy = {};
};

} // namespace game
