// The kinds of bullets: how many of each the player has, and which one is equipped. Each hunt costs one
// bullet of the equipped kind.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "game/core/FormatText.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/goods/GameGoods.h"

namespace game {

class HunterBulletInfo : public Object, public PartOfGoods { // only sold in packs
  public:
    explicit HunterBulletInfo(std::shared_ptr<HunterBullet> row)
        : BulletId(row->ID), hunterBullet(std::move(row)) {}

    const int BulletId;
    const std::shared_ptr<HunterBullet> hunterBullet;
    std::shared_ptr<HunterPlayerBulletData> hunterPlayerBulletData; // null if the player never had any
    bool IsOwner = false; // set when the game starts; not updated for kinds that the player receives later
    bool IsEquip = false;
    // Never set, because bullets have no levels and no discounts.
    std::shared_ptr<game::HunterWeaponUpgrade> HunterWeaponUpgrade;
    bool isDicount = false;

    int Count() const { return hunterPlayerBulletData ? hunterPlayerBulletData->ReleaseNum : 0; }
    bool IsUnlimited() const { return hunterBullet->NumType == 1; }
    std::string CountText() const {
        // The "∞" is only for kinds that the player has.
        return IsUnlimited() && hunterPlayerBulletData ? "∞" : Grouped(Count());
    }

    std::string GoodName() const override { return hunterBullet->BulletName; }
    std::string GoodIcon() const override { return hunterBullet->icon; }
    void GetObjDirect(int64_t) override {} // `ChangeBulletNum` grants bullets
    float Special_discount = 1;            // price factor of the latest `Buy`; nothing reads it
    bool Buy(PurchaseType currency, int64_t count, float priceFactor) {
        Special_discount = priceFactor;
        return BuyGood(currency, count);
    }
    std::string Label() const override { return "bullet " + std::to_string(BulletId); }
};

class HunterBulletSystem {
  public:
    static constexpr int kBaseBullet = 220101; // never used up

    HunterBulletSystem();

    std::vector<std::unique_ptr<HunterBulletInfo>> bulletList;             // in the order of the table
    std::vector<std::shared_ptr<HunterPlayerBulletData>>& ownerBulletList; // refers to the table's rows
    HunterBulletInfo* GetBullet(int id) const;                             // null if unknown
    HunterBulletInfo* currShowBullet = nullptr;                            // chosen in the list
    HunterBulletInfo* currentBullet = nullptr;                             // equipped
    HunterBulletInfo* currentBulletInfoView = nullptr;                     // shown in detail
    bool IsHaveBullet(int id) const;
    const std::vector<HunterBulletInfo*>& GetBuleltsByQuality(int quality);

    // Adds `countChange` bullets, or takes them if it is negative. Returns false and changes nothing if the
    // player has too few. Taking an unlimited kind succeeds, but doesn't reduce its number.
    bool ChangeBulletNum(const HunterBullet& bullet, int countChange);
    bool ChangeBulletNum(int bulletId, int countChange);

    void SelectBullet(int bulletId);
    void EquipBullet(); // equips the one that is chosen in the list
    void EquipBullet(int bulletId);
    // If `curBullet` is used up, equips the base bullet instead and opens the window of `curBullet`, which
    // tells the player. If that window didn't open, the next call tries again.
    void ChangeBaseBullet(HunterBulletInfo& curBullet);

    static std::string AnalyticsBulletName(int bulletID);
    // Reads a list of IDs and counts such as "220101_3|220201_7". Skips unknown and repeated kinds.
    static std::map<int, int> SplitPurchaseItemDataBullet(const std::string& bulletsText);
    void SwitchCurrentBulletInfoView(HunterBulletInfo* bullet);

    Event<HunterBulletInfo*, HunterBulletInfo*> onSelectBullet; // the previous and the new one
    Event<HunterBulletInfo*> onEquipBullet, onBuysuccess;
    void OnBuySuccess(HunterBulletInfo* bullet) { onBuysuccess.Raise(bullet); }

  private:
    void InsertStock(const HunterBullet& bullet, int count);
    static bool UseBullets(HunterPlayerBulletData& stock, int negativeCount);
    static void GrantBullets(HunterPlayerBulletData& stock, int count);

    HunterBulletInfo* usedUpBullet_ = nullptr; // the kind that was used up, until the player has been told
    std::map<int, std::vector<HunterBulletInfo*>> _BulletListQuality; // the kinds of each quality
};

} // namespace game
