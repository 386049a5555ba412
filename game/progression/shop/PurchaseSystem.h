// All goods, the packages on the shelf, and payments whose good never arrived.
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
    AsyncLoadProcess Init(AsyncLoadProcess process); // waits for no store

    std::vector<std::unique_ptr<PurchaseItem>> itemList; // in the order of the table
    // Without those of `isFree`; of gold and diamonds only what the shop shows.
    std::vector<PurchaseItem*> GetPurchaseItems(PurchaseItemType kind) const;
    PurchaseItem* GetPurchaseItems(int ID) const; // none for an unknown one
    PurchaseItem* GetPurchaseItems(const std::string& sku) const;
    std::vector<PurchaseItem*> OnShelf() const; // "Event_UnShelfPackage" tells when one leaves

    void ConsumeOrder(); // delivers what was paid for and lost; the main screen asks when it is made
    std::vector<DetailsInfo> goodsList;         // the store's prices, once it has answered
    std::optional<QuerySubsInfo> subscriptions; // likewise
};

} // namespace game
