// A chest that is part of a purchase. To grant it, open it: `HuntingChestSystem::OpenChest`.
#pragma once

#include <memory>

#include "game/player/goods/GameGoods.h"
#include "game/progression/chests/HuntingChestSystem.h"

namespace game {

class ChestInfo : public PartOfGoods {
  public:
    ChestInfo(int chestID, std::shared_ptr<game::HuntingChest> chest, int count)
        : ChestID(chestID), ChestCount(count), HuntingChest(std::move(chest)) {}

    const int ChestID, ChestCount;
    const std::shared_ptr<game::HuntingChest> HuntingChest;
    std::string GoodName() const override { return HuntingChest ? HuntingChest->name : std::string(); }
    std::string GoodIcon() const override { return HuntingChest ? HuntingChest->icon : std::string(); }
};

// Merges the contents of several chests into one list.
inline HuntingChestSystem::Rewards
MergeChestData(const std::vector<HuntingChestSystem::Rewards>& chestContents) {
    HuntingChestSystem::Rewards mergedRewards;
    for (const auto& each : chestContents)
        mergedRewards = HuntingChestSystem::MergeChestData(std::move(mergedRewards), each);
    return mergedRewards;
}

} // namespace game
