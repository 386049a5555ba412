// The kinds of bullets: how many the player has of each, and which one the next hunt costs.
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

class HunterBulletInfo : public engine::Object, public PartOfGoods { // the shop sells packs of them
  public:
    explicit HunterBulletInfo(std::shared_ptr<HunterBullet> row)
        : BulletId(row->ID), hunterBullet(std::move(row)) {}

    const int BulletId;
    const std::shared_ptr<HunterBullet> hunterBullet;
    std::shared_ptr<HunterPlayerBulletData> hunterPlayerBulletData; // the player's stock; may be none
    bool IsOwner = false; // as the game started; a kind received since then has a stock all the same
    bool IsEquip = false;
    // Both are the caller's own: no bullet has levels, or a lower price, by itself.
    std::shared_ptr<game::HunterWeaponUpgrade> HunterWeaponUpgrade;
    bool isDicount = false;

    int Count() const { return hunterPlayerBulletData ? hunterPlayerBulletData->ReleaseNum : 0; }
    bool IsUnlimited() const { return hunterBullet->NumType == 1; }
    std::string CountText() const {
        return IsUnlimited() && hunterPlayerBulletData ? "∞" : Grouped(Count()); // not his yet: none
    }

    std::string GoodName() const override { return hunterBullet->BulletName; }
    std::string GoodIcon() const override { return hunterBullet->icon; }
    void GetObjDirect(int64_t) override {} // `ChangeBulletNum` grants bullets
    float Special_discount = 1;            // factor of a single purchase
    bool Buy(PurchaseType type, int64_t count, float discount) {
        Special_discount = discount;
        return BuyGood(type, count);
    }
    std::string Label() const override { return "bullet " + std::to_string(BulletId); }
};

class HunterBulletSystem {
  public:
    static constexpr int kBaseBullet = 220101; // never used up

    HunterBulletSystem();

    std::vector<std::unique_ptr<HunterBulletInfo>> bulletList;             // in the order of the table
    std::vector<std::shared_ptr<HunterPlayerBulletData>>& ownerBulletList; // the table's own rows
    HunterBulletInfo* GetBullet(int id) const;                             // none for an unknown one
    HunterBulletInfo* currShowBullet = nullptr;                            // chosen in the list
    HunterBulletInfo* currentBullet = nullptr;                             // in the rifle
    HunterBulletInfo* currentBulletInfoView = nullptr;                     // shown in detail
    bool IsHaveBullet(int id) const;
    const std::vector<HunterBulletInfo*>& GetBuleltsByQuality(int quality);

    // Takes (below 0) or grants. False when there aren't that many. Using a kind that is never used up
    // succeeds and leaves its number alone.
    bool ChangeBulletNum(const HunterBullet& bullet, int count);
    bool ChangeBulletNum(int bulletId, int count);

    void SelectBullet(int bulletId);
    void EquipBullet(); // the shown one
    void EquipBullet(int bulletInfoId);
    // Once none is left of it; the player is told, as soon as no other window comes in between.
    void ChangeBaseBullet(HunterBulletInfo& curBullet);

    static std::string AnalyticsBulletName(int bulletID);
    // "220101_3|220201_7": the kinds that the tables hold, the first entry of each.
    static std::map<int, int> SplitPurchaseItemDataBullet(const std::string& bulletStr);
    void SwitchCurrentBulletInfoView(HunterBulletInfo* bullet);

    engine::Event<HunterBulletInfo*, HunterBulletInfo*> onSelectBullet; // the last one and the new one
    engine::Event<HunterBulletInfo*> onEquipBullet, onBuysuccess;
    void OnBuySuccess(HunterBulletInfo* bullet) { onBuysuccess.Raise(bullet); }

  private:
    void FirstStock(const HunterBullet& bullet, int count);
    static bool Use(HunterPlayerBulletData& stock, int count);
    static void Grant(HunterPlayerBulletData& stock, int count);

    HunterBulletInfo* missed_ = nullptr; // used up, and the player hasn't seen it yet
    std::map<int, std::vector<HunterBulletInfo*>> _BulletListQuality;
};

} // namespace game
