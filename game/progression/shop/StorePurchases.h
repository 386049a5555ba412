// Purchases with real money. The store may answer late, twice, after a restart or never. So each order is
// recorded in the same transaction that grants its item, and is granted only once. If the player switches to
// the profile of another device, that profile receives the orders that it lacks.
#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/frame/Routine.h"
#include "game/core/Singleton.h"
#include "game/online/phone/SdkRecords.h"
#include "game/progression/shop/PurchaseItem.h"

namespace game {

class StorePurchases : public Singleton<StorePurchases> {
  public:
    using Failed = std::function<void()>;
    void Buy(PurchaseItem& item, const std::string& openedBy, PurchaseItem::Done onBought, Failed onFailed);
    void Recover(); // delivers what was paid for but not received
    static void PlaySound();

    // ---- "Restore purchases": tells the player that each start of the game does it ----
    static void Restore();
    static void RestoreSuccess(const std::string&) { Restore(); }
    static void RestoreFailed(const std::string&) { Restore(); }

  private:
    struct Request {
        PurchaseItem* item = nullptr;
        std::string openedBy;
        PurchaseItem::Done onBought;
        Failed onFailed;
    };
    Routine OpenStore(PurchaseItem& item);
    void OnPurchaseAnswer(const PurchaseInfo& answer);
    void OnPurchaseFailed(const PurchaseInfo& answer);
    Routine DeliverLostOrders();
    void ConsumeNextOrder();

    std::map<std::string, Request> purchaseRequests_; // by product
    std::string lastRequestedProduct_;
    RoutineHandle openStoreRoutine_;
    std::deque<InAppInfo> unconsumedOrders_; // the store still has to consume them, one after another
};

} // namespace game
