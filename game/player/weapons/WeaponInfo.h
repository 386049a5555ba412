// A general weapon: its configured values plus those of its parts. Each hunting rifle (`HunterWeaponInfo`)
// refers to one.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/player/goods/GameGoods.h"
#include "game/player/weapons/WeaponProperty.h"

namespace engine {
class AssetDownload;
}

namespace game {

class WeaponPartInfo;
class WeaponSystem;
enum class BuffID : int32_t;

class WeaponInfo : public Object,
                   public IGameGood,
                   public IGameIap,
                   public IWeaponProperty,
                   public IWeaponPropertyMax {
  public:
    WeaponInfo(WeaponSystem& system, std::shared_ptr<WeaponData> row);
    ~WeaponInfo() override;
    WeaponInfo(const WeaponInfo&) = delete;

    const std::shared_ptr<WeaponData> weaponData; // the configured values
    const int weaponID;
    const WeaponType type;
    const std::string name;   // also the folder of its model
    const int arrowCountOnce; // projectiles per shot
    OwnState owenState = OwnState::NoOwend;

    // ---- Price ----
    std::vector<Purchase> purchases;
    GoodType goodType = GoodType::GameMoney;
    std::string iapID; // product in the store; empty if it isn't sold there
    float dicount = 1; // 0.3 = 30 % off; the special value 1 = no discount
    bool isDicount = false;
    float Special_discount = 1; // price factor that the latest `BuyWeapon` has set
    bool ContainPurchase(PurchaseType currency) const;
    bool BuyGood(PurchaseType currency, int64_t count) override;
    bool BuyWeapon(PurchaseType currency, int64_t count, float priceFactor);
    void GetObjDirect(int64_t count) override;
    std::string GoodName() const override { return name; }
    std::vector<Purchase> Purchases() const override { return purchases; }
    std::string IapID() const override { return iapID; }
    float Dicount() const override { return dicount; }
    void RefreshWeaponDiscount();
    void SetTemporaryDiscount(float discount);

    // ---- Parts ----
    std::map<WeaponPartName, std::shared_ptr<WeaponPartInfo>> partInfo;
    std::shared_ptr<WeaponPartInfo> currentShowWeaponPart;
    std::vector<std::shared_ptr<WeaponPartData>> SelfPartData; // all levels of its parts
    Event<std::shared_ptr<WeaponPartInfo>> onUpdatePart;
    // Attaches the parts in `partData`. A weapon that isn't owned gets all its parts at level 1 instead.
    void InitPlayerData(bool isOwned, const std::vector<std::shared_ptr<PlayerWeaponPartData>>& partData);
    void InitTempPartData() { InitPlayerData(false, {}); }
    void UpdatePart(WeaponPartName partName, PurchaseType currency);
    int64_t UpdatePartPrice() const;
    std::shared_ptr<WeaponPartInfo> GetPartInfo(WeaponPartName partName, int level);
    std::shared_ptr<WeaponPartInfo> GetNextLevelPart(WeaponPartName partName);
    void InitPartData(int level);
    std::vector<std::shared_ptr<PlayerWeaponPartData>> PlayerPartRows() const;

    // ---- Properties; unless noted, including the parts ----
    WeaponProperties Properties() const override; // without the parts
    WeaponProperties MaxProperties() const override;
    float GetWeaponProperty(WeaponPropertyType property) const;
    float GetDamage() const { return GetWeaponProperty(WeaponPropertyType::Damage); }
    float GetUiRange() const { return GetWeaponProperty(WeaponPropertyType::Range); }
    float GetStability() const { return GetWeaponProperty(WeaponPropertyType::Stability); }
    float GetReloadTime() const { return GetWeaponProperty(WeaponPropertyType::ReloadTime); }
    float GetFullBowTime() const { return GetWeaponProperty(WeaponPropertyType::FullBowTime); }
    float GetUiZoom() const { return GetWeaponProperty(WeaponPropertyType::Zoom); }
    int GetMaxArrow() const { return static_cast<int>(GetWeaponProperty(WeaponPropertyType::MaxArrow)); }
    float GetShotInterval() const { return GetWeaponProperty(WeaponPropertyType::ShotInterval); }
    float GetUiAmplifierStability() const;
    float GetTrueZoom() const { return 15; }        // every rifle's scope
    bool IsContainSilencer() const { return true; } // every rifle is silenced
    int GetWeaponLevel() const;                     // sum of the parts' levels
    float GetPartInfoNormallevelAdd() const;
    float GetPartInfoBreaklevelProgress() const;
    bool WeaponIsMaxLevel() const;
    bool IsSpanChapterWeapon() const { return weaponData->showchapter.find('-') != std::string::npos; }

    WeaponSystem& system;

    // ---- Not used by the hunt (OlderWeapon.cpp) ----
    // Makes a weapon that is in no table, without parts or price.
    WeaponInfo(WeaponSystem& system, int weaponID, const std::string& name, WeaponType type,
               const WeaponProperties& properties);
    // Factor on the game's speed while the player aims. A buff with the slowdown 0.2 makes it 20 % slower.
    float bullteTime = 1;
    std::map<BuffID, float> bulletTimerBuff;
    void SetBulletTimeBuff(BuffID buff, float slowdown) { bulletTimerBuff[buff] = slowdown; }
    void RemoveBulletTimeBuff(BuffID buff) { bulletTimerBuff.erase(buff); }
    float GetBullteTime() const;
    // Returns whether the model still has to be downloaded, and starts the download if so.
    bool CheckNeedDownload();
    std::shared_ptr<AssetDownload> resourceDownloaderOperation;
    void SetcurrentShowWeaponPart(std::shared_ptr<WeaponPartInfo> part) { currentShowWeaponPart = part; }
    void GetObjDirect(); // grants it without events or reports
    void BuyCallBack(bool isSuccess) override;
    void BuyIap(int, const std::string&, ProductCallback, ProductCallback) override {
    } // does nothing: only packs (`PurchaseItem`) are bought in the store

  private:
    int64_t PriceOf(PurchaseType currency, int64_t count) const;
    bool PayWithPoints();
    void StoreOwnership(bool includesParts);
    void OnVipChanged();
};

} // namespace game
