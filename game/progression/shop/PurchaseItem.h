// One good: what it costs, what is in it, and the ways to buy it. Only money brings the first purchase's
// double and counts against a limit; diamonds and free offers bring the plain amount.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/data/config/ShopTables.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/time/Deadline.h"

namespace game {

REFLECT_ENUM(E_PurchaseItemState, Default, Normal, Lock, Sheif, UnSheif)

class PurchaseItem {
  public:
    explicit PurchaseItem(std::shared_ptr<PurchaseItemData> row);
    virtual ~PurchaseItem() = default; // `FreeTimerPurchaseItem` is had for a video

    const std::shared_ptr<PurchaseItemData> m_data;
    const std::string sku;                         // the store's name of it
    std::string IapPrice() const;                  // the store's words, or dollars until it has answered
    int DiamondPrice() const;                      // a chest's own, else the good's
    std::vector<HunterChestInfo> Contents() const; // as lists show them: a rifle as 1, and no chests
    bool IsDoubled() const;                        // the first purchase brings its first currency twice
    E_PurchaseItemState ShelfState{};
    int64_t UnShelfTime = 0; // leaves the shelf then; 0: stays

    // `done` hears what arrived. Nothing is taken, and `failed` is called, when it can't be paid or brings
    // nothing. Packages, and chests for diamonds, open `HunterChestUI_OpenChest` themselves: it leads back to
    // `place`, for chests to the shop.
    using Rewards = std::vector<HunterChestInfo>;
    using Done = std::function<void(const Rewards&)>;
    void BuyIap(const std::string& place, Done done, std::function<void()> failed = {});
    void BuyItemUseDiamond(const std::string& place, Done done, std::function<void()> failed = {});
    // What was sold for money: all that is in it, with the marks of a first or limited purchase. Inside
    // `Together` with the order.
    virtual Rewards GetObjDirect();

  private:
    friend class PurchaseSystem;
    Deadline unshelf_;
};

} // namespace game
