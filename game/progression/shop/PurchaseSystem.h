// All items of the shop, the packs on sale, and payments whose item wasn't delivered.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/online/phone/SdkRecords.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class PurchaseSystem : public Singleton<PurchaseSystem> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process); // doesn't wait for the store

    std::vector<std::unique_ptr<PurchaseItem>> itemList; // in the order of the table
    // Leaves out items with `isFree`. Of gold and diamonds, returns only what the shop shows.
    std::vector<PurchaseItem*> GetPurchaseItems(PurchaseItemType itemType) const;
    PurchaseItem* GetPurchaseItems(int ID) const; // null if unknown
    PurchaseItem* GetPurchaseItems(const std::string& sku) const;
    std::vector<PurchaseItem*> OnShelf() const; // packs on sale; see "Event_UnShelfPackage"

    void ConsumeOrder(); // delivers what was paid for but not received; called by the main screen
    std::vector<DetailsInfo> goodsList;         // empty until the store has answered
    std::optional<QuerySubsInfo> subscriptions; // empty until the store has answered
};

} // namespace game
