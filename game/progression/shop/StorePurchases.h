// Goods for money. The store may answer late, twice, after a restart or never: each order is granted once,
// with a note of it in the same deal, and to the good that it names. Who takes another device's game gets
// there what that lacks.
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
    void Buy(PurchaseItem& good, const std::string& place, PurchaseItem::Done done, Failed failed);
    void Recover(); // what was paid for and never arrived
    static void PlaySound();

    // ---- For who misses a purchase: all is made up at each start, and that is what he hears ----
    static void Restore();
    static void RestoreSuccess(const std::string&) { Restore(); }
    static void RestoreFailed(const std::string&) { Restore(); }

  private:
    struct Wish {
        PurchaseItem* good = nullptr;
        std::string place;
        PurchaseItem::Done done;
        Failed failed;
    };
    Routine Ask(PurchaseItem& good); // the store
    void OnAnswer(const PurchaseInfo& answer);
    void OnFailed(const PurchaseInfo& answer);
    Routine AskForLost();
    void ConsumeNext();

    std::map<std::string, Wish> wishes_; // by product
    std::string last_;                   // the product that was asked for last
    engine::RoutineHandle asking_;
    std::deque<InAppInfo> delivered_; // the store shall forget them, one after another
};

} // namespace game
