// Counts how often the player bought each package, and decides whether it may be offered again.
#pragma once

#include <memory>

#include "game/core/Singleton.h"
#include "game/data/player/ShopTables.h"

namespace game {

class PurchaseItem;

class PlayerGiftSystem : public Singleton<PlayerGiftSystem> {
  public:
    std::shared_ptr<PlayerGiftNumData> GetData(int Id) const; // null if it was never bought or pushed
    void SaveData(int Id, std::shared_ptr<PlayerGiftNumData> playerGiftNumData);
    bool Rule(const PurchaseItem& item) const;              // whether the package may be offered and bought
    std::shared_ptr<PlayerGiftNumData> GetPushGift() const; // the first package on offer, or null
};

} // namespace game
