// Counts how often the player bought each pack, and decides whether it may be offered again.
#pragma once

#include <memory>

#include "game/core/Singleton.h"
#include "game/data/player/ShopTables.h"

namespace game {

class PurchaseItem;

class PlayerGiftSystem : public Singleton<PlayerGiftSystem> {
  public:
    std::shared_ptr<PlayerGiftNumData> GetData(int Id) const; // `Id`: of the pack; null if never bought
    void SaveData(int Id, std::shared_ptr<PlayerGiftNumData> playerGiftNumData);
    bool Rule(const PurchaseItem& item) const; // whether the pack may be offered and bought
    // Returns the first pack on offer, or null. Leaves out packs without a purchase limit.
    std::shared_ptr<PlayerGiftNumData> GetPushGift() const;
};

} // namespace game
